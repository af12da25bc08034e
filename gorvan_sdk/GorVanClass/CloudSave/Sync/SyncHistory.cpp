#include "gorvan_sdk/GorVanClass/CloudSave/Sync/SyncHistory.h"

#include "engine/base/Codecs.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"

#include <atomic>

namespace GorvanSDK::syncHistory {
namespace {

constexpr const char* kTimeKey = "SyncTime";
constexpr const char* kDescriptionKey = "SyncDescription";
constexpr const char* kDoubtKey = "SyncProgressDoubted";
constexpr const char* kSentKey = "SyncSentSnapshots";

/// In this run. The settings may be damaged while a full disk takes no notes.
std::atomic<bool> isDoubted = false;

DataSaveSpace& notes() {
    return *DataSave::getInstance()->InsyncSpace();
}

} // namespace

std::optional<std::int64_t> progressIn(const std::string& description) {
    char* end = nullptr;
    const std::int64_t progress = std::strtoll(description.c_str(), &end, 10);
    return end == description.c_str() ? std::nullopt : std::optional(progress);
}

void remember(std::int64_t savedTime, const std::string& description) {
    if (savedTime == 0)
        return;
    notes().setInt64ForKey(kTimeKey, savedTime);
    notes().setStringForKey(kDescriptionKey, description);
    notes().setBoolForKey(kDoubtKey, isDoubted = false);
}

std::int64_t lastSyncTime() {
    return notes().getInt64ForKey(kTimeKey);
}

void doubtProgress() {
    notes().setBoolForKey(kDoubtKey, isDoubted = true);
}

bool isProgressLost(const std::string& description) {
    const auto progress = progressIn(description);
    return isDoubted || notes().getBoolForKey(kDoubtKey) ||
           (progress && progress < progressIn(notes().getStringForKey(kDescriptionKey)));
}

void rememberSent(const std::string& snapshot) {
    if (isDoubted)
        doubtProgress(); // There may be room for that note by now.
    constexpr std::size_t kMost = 8;
    auto sent = notes().getVectorForKey(kSentKey);
    if (sent.size() >= kMost)
        sent.erase(sent.begin());
    sent.push_back(engine::md5Hex(snapshot));
    notes().setVectorForKey(kSentKey, sent);
}

bool hasSent(const std::string& snapshot) {
    return std::ranges::count(notes().getVectorForKey(kSentKey), engine::md5Hex(snapshot)) > 0;
}

} // namespace GorvanSDK::syncHistory
