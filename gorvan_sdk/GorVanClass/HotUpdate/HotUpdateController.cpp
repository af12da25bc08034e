#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"

#include "engine/base/Clock.h"
#include "engine/base/MainThread.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/Utf8.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/Instructions.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/schema/hot_update.pb.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

using namespace engine;

namespace QZHotUpdate {
namespace {

constexpr int kSecondsBetweenRuns = 1200;
constexpr int kMostSteps = 16;
constexpr int kStateVersion = 1;
/// In bytes. The text may end in a whole error page.
constexpr std::size_t kLongestError = 1000;

bool hasEnded(const DownloadState& run) {
    return run.stage() == Waiting || run.stage() == HotUpdateComplete || run.stage() == Error;
}

DownloadSummary summaryOf(const DownloadState& run) {
    DownloadSummary summary{run.stage() == HotUpdateComplete, static_cast<int>(run.downloadedbytes()),
                            run.downloadedcount()};
    for (const PatchUpdateInfo& patch : run.patches()) {
        for (const AssetCommitState& asset : patch.assets()) {
            const std::string& path = asset.assetrelativepath();
            summary.updatedFiles.push_back(path.substr(path.starts_with('/') ? 1 : 0));
        }
    }
    return summary;
}

} // namespace

HotUpdateController::HotUpdateController()
    : _local(std::make_unique<LocalState>()), _run(std::make_unique<DownloadState>()),
      _patches(*_local, {.store = [this] { return _storeState(); },
                         .tellObservers = [this] { _notifyObserversOnChange(); },
                         .fail = [this](const std::string& message) { _setErrorState(message); }}) {}

HotUpdateController::~HotUpdateController() = default;

void HotUpdateController::_init() {
    _host = GorvanAppConfig::getInstance()->getHotUpdateHost();
    if (_host.empty())
        return;
    _folder = FileUtils::getInstance()->getWritablePath() + "qz_hot_update";
    FileUtils::getInstance()->createFolder(_folder);
    _restoreState();
    _local->set_stateversion(kStateVersion);
    // New values get a run of their own, which reports them if the request would be the same as the last one.
    if (_applyLocalPatchSync())
        _addHotUpdateTask(HotUpdateTiming::OnStart);
    _addHotUpdateTask(HotUpdateTiming::OnStart);
}

void HotUpdateController::onResume() {
    const std::unique_lock lock(_stateMutex, std::try_to_lock);
    if (lock && gorvan::isDueAgain(_local->lastlocalrequesttime(), kSecondsBetweenRuns))
        startHotUpdate();
}

bool HotUpdateController::startHotUpdate(const Json::Object& extra) {
    if (!isSwitchedOn() || _runWorker.isPending())
        return false;
    _addHotUpdateTask(HotUpdateTiming::Normal, extra);
    return true;
}

void HotUpdateController::forceUpdate() {
    if (isSwitchedOn())
        _addHotUpdateTask(HotUpdateTiming::Normal);
}

void HotUpdateController::_addHotUpdateTask(HotUpdateTiming timing, const Json::Object& extra) {
    // What belongs to the main thread is asked here.
    _runWorker.submitTask([this, timing, client = mergeJson(describeClient(), extra)] {
        const std::lock_guard lock(_stateMutex);
        const std::string body = mergeJson(describeLocalState(*_local), client.asObject()).dump(Json::Layout::Spaced);
        if (hasEnded(*_run) || _run->stage() == Start || body != _run->requestbody())
            _setToStartState(body);
        _execHotUpdate(timing);
    });
}

void HotUpdateController::_execHotUpdate(HotUpdateTiming timing) {
    _notifyObserversOnHotUpdateStart();
    for (int step = 0; step < kMostSteps && !hasEnded(*_run); ++step) {
        takeStep(timing);
        _onStateChanged();
        if (Worker::isEnding())
            return; // With the process: nobody is left to tell.
    }
    if (_run->stage() == Error)
        _sendHotUpdateFailedEvent(_run->lasterrormsg());
    _notifyObserversOnHotUpdateEnd(summaryOf(*_run));
}

void HotUpdateController::takeStep(HotUpdateTiming timing) {
    switch (_run->stage()) {
    case Start:
    case Syncing: return _syncHotUpdatePatchs();
    case SyncComplete:
    case FetchingList: return _fetchHotUpdateInstructions(timing);
    case FetchListComplete:
    case DownloadingResources: return _downloadResources();
    case DownloadResourcesComplete:
    case Commiting: return _commitResources();
    case CommitComplete:
    case ApplingLocalPatch: _applyLocalPatch(); return;
    case ApplyLocalPatchComplete: _run->set_stage(HotUpdateComplete); return _sendHotUpdateCompleteEvent();
    default: return;
    }
}

void HotUpdateController::_setToStartState(const std::string& body) {
    _run->set_stage(Start);
    _run->clear_downloadedcount();
    _run->clear_reserved3();
    _run->clear_downloadedbytes();
    _run->clear_reserved6();
    _run->clear_lasterrormsg();
    _run->clear_patches();
    _run->clear_kvinfos();
    _run->set_requestbody(body);
    _local->set_lastlocalrequesttime(Clock::now());
    _onStateChanged();
}

void HotUpdateController::_setErrorState(const std::string& message) {
    _run->set_stage(Error);
    _run->set_lasterrormsg(gorvan::firstBytes(message, kLongestError));
}

void HotUpdateController::_onStateChanged() {
    _storeState();
    _notifyObserversOnChange();
}

void HotUpdateController::_notifyObserversOnChange() const {
    stateObservers(*_run);
}

void HotUpdateController::_sendHotUpdateCompleteEvent() const {
    postEvent("HotUpdateComplete", {});
}

void HotUpdateController::_sendHotUpdateFailedEvent(const std::string& message) const {
    postEvent("HotUpdateFail", {{"error_msg", message}});
}

void HotUpdateController::postEvent(const std::string& name, std::map<std::string, std::string> properties) const {
    postToMainThread([this, name, properties = std::move(properties)]() mutable {
        properties["hotupdate_patch_info"] = getCurrentHotUpdatePatchInfo();
        properties["hotupdate_kv_info"] = getCurrentHotUpdateKVInfo();
        properties["crash_count"] = std::to_string(GorvanFile::getInstance()->getCrashTimes());
        kivAnalytics::KivGoogleAnalytics::getInstance()->_onKivANACustomEvent(name, properties);
    });
}

} // namespace QZHotUpdate
