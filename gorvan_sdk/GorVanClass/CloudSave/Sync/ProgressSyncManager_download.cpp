/*
 * Brings a snapshot from the platform's cloud into the app in two stages. A worker asks the
 * platform; the answer is unpacked, handed to the load callbacks, which only stage it, and noted
 * down with its time, description and checksum. The commit runs later on its own, either right
 * after the download, at the next start or by hand, and needs nothing but the staged data and
 * those notes. `_busy` is set during both stages, but not while a staged save waits between them.
 */
#include "engine/base/Codecs.h"
#include "engine/base/MainThread.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/kivlog.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/Compression.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncManager.h"
#include "gorvan_sdk/GorVanClass/CloudSave/schema/data_message.pb.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"

namespace GorvanSDK {
namespace {

// Of the snapshot that waits for its commit.
constexpr const char* kStagedTimeKey = "SyncTimeTemp";
constexpr const char* kStagedDescriptionKey = "SyncDescriptionTemp";
// Taken of the bytes as the platform delivers them, still compressed, which is also the form whose
// checksum an upload records.
constexpr const char* kStagedChecksumKey = "SyncSnapshotTemp";

// The space that stays on this device, so that committing the synced spaces does not replace the
// notes which the commit reads afterwards.
DataSaveSpace& notes() {
    return *DataSave::getInstance()->InsyncSpace();
}

// The seal comes last, and only if all three notes were stored, so no staged save is sealed
// without them.
bool rememberStaged(const LoadSnapshotResult& snapshot, SyncDownloadCommitType type) {
    return notes().setInt64ForKey(kStagedTimeKey, snapshot.savedTime) &&
           notes().setStringForKey(kStagedDescriptionKey, snapshot.detail) &&
           notes().setStringForKey(kStagedChecksumKey, engine::md5Hex(snapshot.data)) && stagedSave::seal(type);
}

} // namespace

bool ProgressSyncManager::startSyncDownloading(SyncDownloadCommitType type, const std::string& chosen) {
    if (!mayStart())
        return false;
    // Set before the worker gets its task, so that a second start is refused from here on.
    _busy = true;
    _notifyDownloadStart();
    _pool.push(0, [=, this] { downloadFromPlatform(type, chosen); });
    return true;
}

void ProgressSyncManager::_notifyDownloadStart() {
    tellDelegatesLater(&ProgressSyncDelegate::onDownloadStart);
}

void ProgressSyncManager::downloadFromPlatform(SyncDownloadCommitType type, const std::string& chosen) {
    // Started before the platform is asked, so that even a call that never answers ends the sync.
    const auto completion = startWatchdog([this] { _handleDownloadFinish({.message = "下载超时"}); });
    // The answer holds the flag only weakly: once the watch and this call have let go of it, a
    // late answer finds nothing and is dropped. A snapshot that is behind the chosen one, say 40
    // against 55, is turned into a failure here, before anything is staged.
    const auto onResult = [=, this, watched = std::weak_ptr(completion)](const LoadSnapshotResult& result) {
        const auto completed = watched.lock();
        if (!completed)
            return;
        if (completed->exchange(true))
            kivlog::sendEvent("GSYNC_KLoadSnapshotTimeout");
        else if (result.success && SyncHistory::isBehind(result.detail, chosen))
            onLoadResult({.message = kIsPoorer}, type);
        else
            onLoadResult(result, type);
    };
    GorvanPlatform::getInstance()->loadSnapshot(kSnapshotName, onResult);
}

void ProgressSyncManager::onLoadResult(const LoadSnapshotResult& result, SyncDownloadCommitType type) {
    // Comes before the first `drop`, so a failed load leaves an earlier staged save as it was.
    if (!result.success) {
        _handleDownloadFinish(result);
        kivlog::sendEvent("GSYNC_KLoadSnapshotFailed", {{"message", result.message}});
        return;
    }
    // Remembered before anybody hears of it, for the game's answer is to end the process.
    if (!stagedSave::drop() || !_decompressAndLoadData(result.data) || !rememberStaged(result, type)) {
        // Some callbacks may have staged their part before another failed, and a part must not be
        // committed.
        stagedSave::drop();
        _handleDownloadFinish({.message = kCannotApply});
        kivlog::sendEvent("GSYNC_KDecompressDataFailed");
        return;
    }
    // Clears `_busy` and posts the notice before the commit is posted, which sets `_busy` again
    // for itself.
    _handleDownloadFinish(result);
    if (type == SyncDownloadCommitType::AtOnce)
        engine::postToMainThread([this] { _handleDownloadCommit(); });
    kivlog::sendEvent("GSYNC_KLoadSnapshotSuccess",
                      {{"snapshotName", result.snapshotName}, {"progress", std::to_string(result.progress)}});
}

// Takes a copy, because unpacking overwrites it while the caller still needs the compressed bytes
// for the checksum.
bool ProgressSyncManager::_decompressAndLoadData(std::string data) {
    if (!QZUtils::decompressStringInplace(data))
        return false;
    DataMessage message;
    message.ParseFromString(data); // What was read before a fault counts.
    // The commit could make nothing final of what has not come.
    bool loaded = std::ranges::all_of(_downloadCommitCallbacks, [&](const auto& step) {
        return !_loadCallbacks.contains(step.first) || message.datamap().contains(step.first);
    });
    // Keys that nobody loads are skipped. A failure does not stop the loop, but the result stays
    // false and the caller drops everything. So does a missing key: a snapshot with
    // "__gorvan_data_sync" alone fails while "__user_default_sync" has both a load and a commit
    // callback.
    for (const auto& [key, bytes] : message.datamap())
        if (const auto load = _loadCallbacks.find(key); load != _loadCallbacks.end())
            loaded &= succeeds(key, [&] { return load->second(bytes); });
    return loaded;
}

// Called from the platform's answer or from the watchdog, so the result is copied into the notice,
// which outlives this call.
void ProgressSyncManager::_handleDownloadFinish(const LoadSnapshotResult& result) {
    _busy = false;
    tellDelegatesLater([result](ProgressSyncDelegate& delegate) { delegate.onDownloadFinish(result); });
}

bool ProgressSyncManager::manualStartCommit() {
    if (getWaitCommitMode() == SyncDownloadCommitType::None)
        return false;
    // True is returned even if this fails; the outcome comes through `onCommitFinish`.
    _handleDownloadCommit();
    return true;
}

void ProgressSyncManager::_handleDownloadCommit() {
    _busy = true;
    const auto commits = [](const auto& step) { return succeeds(step.first, step.second); };
    // Goes by key and stops at the first failure, so the commits after it do not run.
    const bool success = std::ranges::all_of(_downloadCommitCallbacks, commits);
    if (success) {
        // The notes count as the last sync only now, since until here the app still had its old
        // save.
        SyncHistory::getInstance()->rememberTaken(notes().getInt64ForKey(kStagedTimeKey),
                                                  notes().getStringForKey(kStagedDescriptionKey),
                                                  notes().getStringForKey(kStagedChecksumKey));
        notes().setInt64ForKey(kStagedTimeKey, 0);
    }
    // Cleared only after the callbacks, so a process that ends among them still finds the mode
    // set. It is cleared after a failure too, so the mode alone does not bring that commit back.
    setCommitMode(SyncDownloadCommitType::None);
    _busy = false;
    _handleCommitFinish({success});
    kivlog::sendEvent("GSYNC_KLoadSnapshotResult", {{"result", std::to_string(success)}});
}

void ProgressSyncManager::_handleCommitFinish(const CommitSnapshotResult& result) {
    tellDelegatesLater([result](ProgressSyncDelegate& delegate) { delegate.onCommitFinish(result); });
}

} // namespace GorvanSDK
