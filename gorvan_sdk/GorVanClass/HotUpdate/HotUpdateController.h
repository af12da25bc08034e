#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/AsyncWorker.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/InstalledPatches.h"
#include "runtimes/ObserverList.h"

#include <algorithm>
#include <string>
#include <vector>

namespace QZHotUpdate {

// The messages of schema/hot_update.proto.
class AssetDownloadState;
class DownloadState;
class KVInfo;
class LocalState;
class PatchUpdateInfo;

enum class HotUpdateTiming { Normal, OnStart };

struct AskForUpdateConfig {
    bool is_force = false;
    std::string url;
    std::string title;
    std::string msg;
};

/// How a run has ended.
struct DownloadSummary {
    bool success = false;
    int downloadedBytes = 0;
    int downloadedCount = 0;
    /// As the game names them.
    std::vector<std::string> updatedFiles;

    bool hasChanged(const std::string& file) const { return success && std::ranges::count(updatedFiles, file) > 0; }
};

/// Fetches patches and stored values from the update server, and puts the patches in front of the packaged files. It
/// starts by applying what earlier runs have brought and by queuing a run, which goes through five steps on a worker:
/// tidy, request, download, commit, apply. Without a host it does nothing at all.
class HotUpdateController : public gorvan::Singleton<HotUpdateController> {
public:
    HotUpdateController();
    ~HotUpdateController();

    /// Queues a run if the last one is long enough ago.
    void onResume();
    /// False, and no run, while one is queued or going. The members join the request and replace those of their names.
    bool startHotUpdate(const engine::Json::Object& extra = {});

    /// Waits for a run to end.
    LocalState getCurrentLocalState() const;
    // These two are empty during a run.
    /// Such as "ui:8_fx:3".
    std::string getCurrentHotUpdatePatchInfo() const;
    /// The ids of the sets, such as "a1_b2".
    std::string getCurrentHotUpdateKVInfo() const;

    // Observers are told on the worker, inside the run.
    runtimes::ObserverList<DownloadState> stateObservers;
    runtimes::ObserverList<DownloadSummary> hotUpdateEndObservers;
    runtimes::ObserverList<> hotUpdateStartObservers;
    /// The server asks for a newer app.
    runtimes::ObserverList<AskForUpdateConfig> askUpgradeObservers;

    // For callers outside this repository.
    /// Queues a run behind whatever is going.
    void forceUpdate();
    /// The local state, once a run has ended.
    engine::Json getCurrentLocalStateDebugInfo() const;

private:
    void _init() override;
    bool isSwitchedOn() const { return !_folder.empty(); }

    // Runs.
    void _addHotUpdateTask(HotUpdateTiming timing, const engine::Json::Object& extra = {});
    void _execHotUpdate(HotUpdateTiming timing);
    void takeStep(HotUpdateTiming timing);
    void _setToStartState(const std::string& body);
    void _setErrorState(const std::string& message);
    void _onStateChanged();
    void _notifyObserversOnChange() const;
    void _notifyObserversOnHotUpdateStart() const { hotUpdateStartObservers(); }
    void _notifyObserversOnHotUpdateEnd(const DownloadSummary& summary) const { hotUpdateEndObservers(summary); }
    void _notifyObserversOnAskUpgradeTrigger(const AskForUpdateConfig& config) const { askUpgradeObservers(config); }
    void _sendHotUpdateCompleteEvent() const;
    void _sendHotUpdateFailedEvent(const std::string& message) const;
    void postEvent(const std::string& name, std::map<std::string, std::string> properties) const;

    // HotUpdateController_state.cpp
    void _restoreState();
    /// False when the local state is not on the disk.
    bool _storeState() const;

    // HotUpdateController_request.cpp
    void _fetchHotUpdateInstructions(HotUpdateTiming timing);
    void _processInstructions(const std::string& text);
    void _processPatch(const engine::Json& patch);

    // HotUpdateController_download.cpp
    void _downloadResources();
    bool _downloadPatch(PatchUpdateInfo& patch);
    bool _downloadAndExtractProcess(AssetDownloadState& download, const std::string& folder);

    // HotUpdateController_apply.cpp
    void _syncHotUpdatePatchs();
    void _commitResources();
    void _commitKVUpdate(const KVInfo& set);
    // Two of these answer whether a key-value set was new.
    bool _applyLocalPatchSync();
    void _applyLocalPatch();
    bool markApplied();
    /// Does the two below, on the main thread.
    void applyLocalPatch(const LocalState& state) const;
    /// Puts the folders of the state's patches, and no others, in front of the packaged files.
    void updateSearchPaths(const LocalState& state) const;
    /// Writes the sets that are not marked as applied into the settings.
    static void applyKVInfos(const LocalState& state);

    std::string _host;
    std::string _folder;
    /// Guards the two states. A run holds it from beginning to end.
    mutable std::mutex _stateMutex;
    const std::unique_ptr<LocalState> _local;
    const std::unique_ptr<DownloadState> _run;
    InstalledPatches _patches;
    AsyncWorker _runWorker;
};

} // namespace QZHotUpdate
