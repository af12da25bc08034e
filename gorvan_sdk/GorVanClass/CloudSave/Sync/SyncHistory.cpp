#include "gorvan_sdk/GorVanClass/CloudSave/Sync/SyncHistory.h"

#include "engine/base/Codecs.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

namespace GorvanSDK {
namespace {

// These lie apart from the settings, which hold the player's progress, and so can tell when that was lost.
constexpr const char* kTimeKey = "SyncTime";
constexpr const char* kDescriptionKey = "SyncDescription";
constexpr const char* kDoubtKey = "SyncProgressDoubted";

// Checksums of the snapshots that the progress has grown out of. They share its fate: a restore, a loss or an older
// file replaces both. Workers ask for them, who may outlive any static.

/// A cloud has had these. No number of lost uploads pushes them out.
gorvan::StoredList<> arrived() {
    return {"SyncSnapshots", 8};
}
/// These may have arrived.
gorvan::StoredList<> sent() {
    return {"SyncSent", 64};
}
/// Where earlier versions kept all that this device had sent.
constexpr const char* kEarlierKey = "SyncSentSnapshots";

DataSaveSpace& notes() {
    return *DataSave::getInstance()->InsyncSpace();
}

} // namespace

std::optional<std::int64_t> SyncHistory::progressIn(const std::string& description) {
    char* end = nullptr;
    const std::int64_t progress = std::strtoll(description.c_str(), &end, 10);
    return end == description.c_str() ? std::nullopt : std::optional(progress);
}

bool SyncHistory::isBehind(const std::string& description, const std::string& other) {
    const auto progress = progressIn(description);
    return progress && progress < progressIn(other);
}

std::shared_ptr<SyncHistory::Cloud> SyncHistory::cloud() const {
    const std::lock_guard lock(_mutex);
    return _cloud;
}

void SyncHistory::meetAnyCloud() {
    const std::lock_guard lock(_mutex);
    _cloud = std::make_shared<Cloud>();
    _cloud->latest = kAny;
}

bool SyncHistory::mayReplace(const SaveSnapshotResult& refusal, const std::string& description) const {
    const std::string& stored = refusal.onConflictDescription;
    if (isProgressLost(description) || isBehind(description, stored))
        return false;
    const engine::Json checksum = engine::md5Hex(refusal.onConflictData);
    const auto hasGrownOutOf = [&](const auto& snapshots) { return std::ranges::count(snapshots.get(), checksum) > 0; };
    return isBehind(stored, description) || hasGrownOutOf(arrived()) || hasGrownOutOf(sent());
}

void SyncHistory::rememberSent(const std::string& checksum) {
    if (_isDoubted)
        doubtProgress(); // There may be room for that note by now.
    for (const std::string& earlier : notes().getVectorForKey(kEarlierKey))
        arrived().append(earlier);
    notes().setVectorForKey(kEarlierKey, {});
    sent().append(checksum);
}

void SyncHistory::rememberSync(std::int64_t savedTime, const std::string& description, const std::string& checksum) {
    arrived().append(checksum);
    if (savedTime == 0)
        return;
    notes().setInt64ForKey(kTimeKey, savedTime);
    notes().setStringForKey(kDescriptionKey, description);
    notes().setBoolForKey(kDoubtKey, _isDoubted = false);
}

void SyncHistory::rememberTaken(std::int64_t savedTime, const std::string& description, const std::string& checksum) {
    rememberSync(savedTime, description, checksum);
    cloud()->replaceable = kNone;
}

void SyncHistory::doubtProgress() {
    notes().setBoolForKey(kDoubtKey, _isDoubted = true);
    notes().setVectorForKey(kEarlierKey, {});
    arrived().clear();
    sent().clear();
}

bool SyncHistory::isProgressLost(const std::string& description) const {
    return _isDoubted || notes().getBoolForKey(kDoubtKey) ||
           isBehind(description, notes().getStringForKey(kDescriptionKey));
}

} // namespace GorvanSDK
