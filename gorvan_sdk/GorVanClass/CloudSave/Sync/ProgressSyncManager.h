#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncDelegate.h"
#include "gorvan_sdk/GorVanClass/Tool/ThreadPool.h"

#include <map>
#include <optional>

namespace GorvanSDK {

class DataMessage;

struct SyncData {
    bool success = false;
    std::string data;
};

/// When a downloaded snapshot takes the place of the saves. A commit at once reopens the spaces, the settings and the
/// database, but the hot update and the event log go on with what they have read: it is for the time before the SDK
/// starts.
enum class SyncDownloadCommitType { None = 0, AtOnce = 1, AtNextStart = 2 };

/// The commit that waits, which is remembered across starts. False when it cannot be stored.
bool setCommitMode(SyncDownloadCommitType mode);
SyncDownloadCommitType getWaitCommitMode();

/// The ten largest entries of the app's folder, in kilobytes: "a:2048_b:15_".
std::string getAllFileWithSize();

/// Carries the saved progress to and from the platform's cloud, one sync at a time. It knows nothing of the data: their
/// owners register callbacks under keys of their own, while no sync runs. A callback that throws has failed.
class ProgressSyncManager : public gorvan::Singleton<ProgressSyncManager> {
public:
    /// Produces the key's bytes, on a worker.
    using SaveCallback = std::function<SyncData()>;
    /// Takes them back on the platform's thread, and only stages them.
    using LoadCallback = std::function<bool(const std::string&)>;
    /// Makes what was staged final, on the main thread.
    using CommitCallback = std::function<bool()>;

    /// Of a snapshot, compressed.
    static constexpr std::size_t kMostBytes = 3 << 20;

    /// Also runs the commit that waits for this start, so it comes before anything reads a save.
    void setEnable(bool enable);

    void registerSaveCallback(const std::string& key, SaveCallback save) { _saveCallbacks[key] = std::move(save); }
    void registerLoadCallback(const std::string& key, LoadCallback load) { _loadCallbacks[key] = std::move(load); }
    void registerDownloadCommitCallback(const std::string& key, CommitCallback commit) {
        _downloadCommitCallbacks[key] = std::move(commit);
    }
    /// The first one under a key stays.
    void registerProgressSyncDelegate(const std::string& key, std::unique_ptr<ProgressSyncDelegate>&& delegate);
    void removeSaveCallback(const std::string& key) { _saveCallbacks.erase(key); }
    void removeLoadCallback(const std::string& key) { _loadCallbacks.erase(key); }
    void removeDownloadCommitCallback(const std::string& key) { _downloadCommitCallbacks.erase(key); }
    void removeProgressSyncDelegate(const std::string& key) { _delegates.erase(key); }

    // Both refuse, and tell nobody, while the manager is disabled or busy, or memory is short.
    /// `force` overwrites a conflicting snapshot. A `maxLevel` of 0 stands for the highest that the SDK has seen.
    bool startSyncUploading(bool force, const std::string& description, std::int64_t maxLevel);
    bool startSyncDownloading(SyncDownloadCommitType type);
    /// Runs the waiting commit now; false when there is none.
    bool manualStartCommit();

    /// The bytes that an upload would send now, to hold against `kMostBytes`; 0 while busy or after a failure.
    std::int64_t getSyncDataSize();

private:
    /// Whoever sets it first, the platform's answer or the watchdog, owns the outcome.
    using Completion = std::atomic<bool>;

    struct Upload {
        bool force;
        std::string description;
        std::int64_t maxLevel;
        std::int64_t playedMilliseconds;
    };

    static constexpr const char* kSnapshotName = "AutoSaveSnapshot";

    /// Runs a registered callback.
    static bool succeeds(const std::string& key, const std::function<bool()>& callback);
    bool mayStart() const;
    std::shared_ptr<Completion> startWatchdog(std::function<void()> onTimeout);
    void tellDelegatesLater(std::function<void(ProgressSyncDelegate&)> notice);
    void _updateLastSyncTime(std::int64_t time);

    void _notifyUploadStart();
    bool _collectSyncData(DataMessage& message);
    /// The snapshot's bytes, or else why there are none.
    std::optional<std::string> makeSnapshot(std::string& failure);
    void _uploadToPlatform(const Upload& upload, const std::string& data);
    void onSaveResult(const SaveSnapshotResult& result);
    void _handleUploadFinish(const SaveSnapshotResult& result);
    void endUpload(const SaveSnapshotResult& result);

    void _notifyDownloadStart();
    void downloadFromPlatform(SyncDownloadCommitType type);
    void onLoadResult(const LoadSnapshotResult& result, SyncDownloadCommitType type);
    bool _decompressAndLoadData(std::string data);
    void _handleDownloadFinish(const LoadSnapshotResult& result);
    void _handleDownloadCommit();
    void _handleCommitFinish(const CommitSnapshotResult& result);

    std::atomic<std::int64_t> _lastSyncTime = 0;
    bool _enabled = false;
    std::atomic<bool> _busy = false;
    std::map<std::string, SaveCallback> _saveCallbacks;
    std::map<std::string, LoadCallback> _loadCallbacks;
    std::map<std::string, CommitCallback> _downloadCommitCallbacks;
    std::map<std::string, std::unique_ptr<ProgressSyncDelegate>> _delegates;
    ThreadPool _pool{2};
    engine::Worker _watchdog;
};

} // namespace GorvanSDK
