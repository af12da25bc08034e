#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncDelegate.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/StagedSave.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/SyncHistory.h"
#include "gorvan_sdk/GorVanClass/Tool/ThreadPool.h"

#include <map>
#include <optional>

namespace GorvanSDK {

class DataMessage;

struct SyncData {
    bool success = false;
    std::string data;
};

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
    /// The message of a download that has come, but could not be unpacked or stored.
    static constexpr const char* kCannotApply = "数据解压应用失败";
    /// That of one that has brought less than was chosen, for the cloud's save has changed.
    static constexpr const char* kIsPoorer = "云存档已改变";

    /// Also runs the commit that waits for this start, so it comes before anything reads a save.
    void setEnable(bool enable);

    void registerSaveCallback(const std::string& key, SaveCallback save) { _saveCallbacks[key] = std::move(save); }
    void registerLoadCallback(const std::string& key, LoadCallback load) { _loadCallbacks[key] = std::move(load); }
    void registerDownloadCommitCallback(const std::string& key, CommitCallback commit) {
        _downloadCommitCallbacks[key] = std::move(commit);
    }
    /// The first one under a key stays.
    void registerProgressSyncDelegate(const std::string& key, std::unique_ptr<ProgressSyncDelegate>&& delegate);

    /// No more when the delegates hear of a sync's end.
    bool isBusy() const { return _busy; }
    // Both refuse, and tell nobody, while the manager is disabled or busy, or memory is short.
    /// The description is the player's progress as a decimal number. A `maxLevel` of 0 stands for the highest that the
    /// SDK has seen. The cloud's snapshot is replaced where `SyncHistory` permits it; the delegates hear of a conflict
    /// where it does not. `force` overwrites that snapshot; whoever has judged one names it by its time, so that no
    /// other account's is overwritten in its place.
    bool startSyncUploading(bool force, const std::string& description, std::int64_t maxLevel,
                            std::int64_t judgedSnapshot = 0);
    /// Refuses a snapshot with less progress than the description of the one that was chosen.
    bool startSyncDownloading(SyncDownloadCommitType type, const std::string& chosen = {});

    /// The bytes that an upload would send now, to hold against `kMostBytes`; 0 while busy or after a failure.
    std::int64_t getSyncDataSize();

    // For callers outside this repository.
    /// Runs the waiting commit now; false when there is none.
    bool manualStartCommit();
    void removeSaveCallback(const std::string& key) { _saveCallbacks.erase(key); }
    void removeLoadCallback(const std::string& key) { _loadCallbacks.erase(key); }
    void removeDownloadCommitCallback(const std::string& key) { _downloadCommitCallbacks.erase(key); }
    void removeProgressSyncDelegate(const std::string& key) { _delegates.erase(key); }

private:
    /// Whoever sets it first, the platform's answer or the watchdog, owns the outcome.
    using Completion = std::atomic<bool>;

    struct Upload {
        bool force;
        std::string description;
        std::int64_t maxLevel;
        std::int64_t playedMilliseconds;
        std::int64_t judgedSnapshot;
        std::shared_ptr<const std::string> data;
        /// The cloud that has refused it, and is asked once more to replace what it has shown.
        std::shared_ptr<SyncHistory::Cloud> askedAgain;
    };

    static constexpr const char* kSnapshotName = "AutoSaveSnapshot";

    /// Runs a registered callback.
    static bool succeeds(const std::string& key, const std::function<bool()>& callback);
    bool mayStart() const;
    std::shared_ptr<Completion> startWatchdog(std::function<void()> onTimeout);
    void tellDelegatesLater(std::function<void(ProgressSyncDelegate&)> notice);

    void _notifyUploadStart();
    bool _collectSyncData(DataMessage& message);
    /// The snapshot's bytes, or else why there are none.
    std::optional<std::string> makeSnapshot(std::string& failure);
    void _uploadToPlatform(const Upload& upload);
    void send(const Upload& upload);
    void onSaveResult(const SaveSnapshotResult& result, Upload upload,
                      const std::shared_ptr<SyncHistory::Cloud>& cloud);
    void _handleUploadFinish(const SaveSnapshotResult& result);
    void endUpload(const SaveSnapshotResult& result);

    void _notifyDownloadStart();
    void downloadFromPlatform(SyncDownloadCommitType type, const std::string& chosen);
    void onLoadResult(const LoadSnapshotResult& result, SyncDownloadCommitType type);
    bool _decompressAndLoadData(std::string data);
    void _handleDownloadFinish(const LoadSnapshotResult& result);
    void _handleDownloadCommit();
    void _handleCommitFinish(const CommitSnapshotResult& result);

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
