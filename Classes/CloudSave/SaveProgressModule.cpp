/*
 * Carries on the cloud save's talk with the player on top of the SDK's sync manager. Sync results
 * arrive through a registered delegate; a conflict is stored until checkConflict is called, which
 * opens the choice panel if the question still stands. The answer waits in _choice until the
 * manager is idle and then starts a download or an upload, which is why both end handlers finish
 * with doChoiceIfIdle. A successful download leads to the restart panel. init comes first, as the
 * delegate it stores supplies the level and the node for the panels.
 */
#include "Classes/CloudSave/SaveProgressModule.h"

#include "Classes/CloudSave/SaveProgressUI.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/QCoreLayer.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/scene/Director.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncManager.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/SyncHistory.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ThirdPartyLogin.h"
#include "nimbrel/script/host/JhTrovikLayer.h"

#include <ctime>

using namespace engine;
using namespace GorvanSDK;

namespace {

// Functions of the panels' scripts.
constexpr const char* kStartFunction = "初始化";
constexpr const char* kNotFetchedFunction = "下载失败";
constexpr const char* kNotUnpackedFunction = "解压失败";

/// In the local space: the results of the last upload that the cloud has answered.
constexpr const char* kSavedResultsKey = "SyncResults";

DataSaveSpace& notes() {
    return *DataSave::getInstance()->InsyncSpace();
}

/// Empty when there is none in any calendar.
std::string dateOf(std::int64_t milliseconds) {
    const std::time_t seconds = milliseconds / 1000;
    std::tm date{};
    if (!gmtime_r(&seconds, &date))
        return {};
    // For example, 86400000 ms is 86400 s and gives 1970-1-2: tm counts years from 1900 and months
    // from 0, and nothing is padded.
    return format("%d-%d-%d", date.tm_year + 1900, date.tm_mon + 1, date.tm_mday);
}

/// A panel may outlast the time that its scene is shown.
bool isShown(const Node* panel) {
    return panel && panel->isRunning();
}

class ProgressSyncDelegateImpl : public ProgressSyncDelegate {
    void onUploadStart() override { SaveProgressModule::getInstance()->onUploadStart(); }
    void onUploadFinish(const SaveSnapshotResult& result) override {
        SaveProgressModule::getInstance()->onUploadEnd(result);
    }
    void onDownloadFinish(const LoadSnapshotResult& result) override {
        SaveProgressModule::getInstance()->onDownloadEnd(result);
    }
};

} // namespace

void SaveProgressModule::init(std::unique_ptr<SaveProgressDelegate> delegate) {
    // Stored before the handlers are registered, so whatever the manager reports from then on
    // finds the delegate in place.
    _delegate = std::move(delegate);
    auto* manager = ProgressSyncManager::getInstance();
    manager->setEnable(true);
    manager->registerProgressSyncDelegate("ProgressSync", std::make_unique<ProgressSyncDelegateImpl>());
}

void SaveProgressModule::checkLoginStatus() {
    check3PTLoginStatus(ThirdPartyPlatform::GameService, [this](const ThirdPartyLogInResult& result) {
        _loggedIn = result.success;
        // Lost progress the cloud will refuse, and the player is asked on the map as soon as possible.
        if (_loggedIn && _delegate &&
            (SyncHistory::getInstance()->isProgressLost(std::to_string(_delegate->getMaxLevel())) || hasLateResults()))
            upload();
    });
}

void SaveProgressModule::loginGoogle() {
    try3PTLogin(ThirdPartyPlatform::GameService, [this](const ThirdPartyLogInResult& result) {
        _loggedIn = result.success;
        upload();
    });
}

void SaveProgressModule::upload() {
    // The level goes as decimal text, the form in which isQuestion compares it. The first argument
    // is false here and true in keepLocalSave, where the player has already decided.
    ProgressSyncManager::getInstance()->startSyncUploading(false, std::to_string(_delegate->getMaxLevel()), 0);
}

void SaveProgressModule::openLoginPanel(const std::function<void(bool)>& callback) {
    SaveProgressUI* prompt = SaveProgressUI::create();
    _delegate->getTopNode()->addChild(prompt);
    prompt->show(callback);
}

std::string SaveProgressModule::results() const {
    // Level 41 with 120 stars gives "41 120"; a change in either makes the text differ, which is
    // what hasLateResults looks for.
    return format("%d %d", _delegate->getMaxLevel(), _delegate->getStars());
}

bool SaveProgressModule::hasLateResults() {
    // The order matters: results() needs the delegate, and before the last level is won the note
    // is not even read.
    return _delegate && _delegate->hasWonLastLevel() && notes().getStringForKey(kSavedResultsKey) != results();
}

void SaveProgressModule::onUploadStart() {
    // Taken at the start, because the player may earn stars while the upload runs: onUploadEnd
    // must note what was sent, not what holds by then.
    _sentResults = results();
    notes().setStringForKey(kSavedResultsKey, {}); // Whatever cuts this upload short, there will be another.
}

void SaveProgressModule::onUploadEnd(const SaveSnapshotResult& result) {
    // A conflict is an answer too. Without the note, checkLoginStatus would take the same results
    // for late ones and upload them again.
    if (result.success || result.onConflict)
        notes().setStringForKey(kSavedResultsKey, _sentResults);
    if (result.success)
        _conflict.reset();
    // With an answer waiting in _choice the player has already decided, and a stored conflict
    // would raise the question again.
    if (result.onConflict && !_choice)
        onProgressDataConflict(result);
    // Comes last, as the sync that has just ended may be what held the choice back. If the manager
    // is still busy, the choice waits for the next end.
    doChoiceIfIdle();
}

// A failure with kIsPoorer voids the choice and starts over, kCannotApply shows the unpacking
// text, and other messages the fetching one. Each branch closes the downloading panel, which
// isAnswering tests: left in place, it would keep checkConflict from asking or going on.
void SaveProgressModule::onDownloadEnd(const LoadSnapshotResult& result) {
    if (result.success)
        openRestartPanel();
    else if (result.message == ProgressSyncManager::kIsPoorer)
        askAnew();
    else
        sayDownloadFailed(result.message == ProgressSyncManager::kCannotApply ? kNotUnpackedFunction
                                                                              : kNotFetchedFunction);
    doChoiceIfIdle();
}

void SaveProgressModule::onProgressDataConflict(const SaveSnapshotResult& result) {
    if (!_delegate)
        return;
    const std::string date = dateOf(result.onConflictLastModified);
    // An unusable time stores nothing, so an earlier conflict stays as it was.
    if (date.empty())
        return log::error("Failed to convert UTC time.");
    _conflict = {.uploadDate = date,
                 .cloudMaxLevel = result.onConflictDescription,
                 .savedMilliseconds = result.onConflictLastModified};
}

/// Anew each time, for the player goes on playing.
bool SaveProgressModule::isQuestion(const Conflict& conflict) const {
    const std::string local = std::to_string(_delegate->getMaxLevel());
    return SyncHistory::isBehind(local, conflict.cloudMaxLevel) || SyncHistory::getInstance()->isProgressLost(local);
}

// While the player is answering, `next` is neither run nor kept, so the caller has to come back. A
// conflict that is no question now stays stored, and a later call judges it afresh.
void SaveProgressModule::checkConflict(const std::function<void()>& next) {
    if (_delegate && _conflict && !_asksNoMore) {
        if (isAnswering())
            return;
        if (isQuestion(*_conflict))
            return openChoice();
    }
    if (next)
        next();
}

/// Or has taken the cloud's save. The map asks each time that it opens.
bool SaveProgressModule::isAnswering() const {
    // The middle test is on existence alone, for the download goes on without its scene.
    return isShown(_choicePanel) || _downloadingPanel || isShown(_restartPanel);
}

void SaveProgressModule::openChoice() {
    // A panel from an earlier opening may still exist without being shown; it goes before its
    // pointer is overwritten.
    screen::remove(_choicePanel);
    _choicePanel = JhTrovikLayer::createTrovikLayer("保存进度_选择存档");
    _delegate->getTopNode()->addChild(_choicePanel);

    const std::string localMaxLevel = std::to_string(_delegate->getMaxLevel());
    _choicePanel->setCoderDataVar("P-云存档上传时间", _conflict->uploadDate);
    _choicePanel->setCoderDataVar("P-云存档最大关卡", _conflict->cloudMaxLevel);
    _choicePanel->setCoderDataVar("P-本地最大关卡", localMaxLevel);
    // Level and conflict are captured by value: the answer must concern the saves on the panel,
    // though onProgressDataConflict may replace _conflict in the meantime.
    _choicePanel->registerOnNotify([this, localMaxLevel, shown = *_conflict](const TrovikNotifyData& notice) {
        if (notice.name == "点击关闭按钮")
            putChoiceOff();
        if (notice.name != "点击确认按钮")
            return;
        if (notice.parameter == "线上存档")
            takeCloudSave(shown);
        else if (notice.parameter == "本地存档")
            keepLocalSave(localMaxLevel, shown);
    });
    _choicePanel->runBehaviacWhitFunName(kStartFunction);
}

/// The choice stays beneath, for a download that is refused or fails.
void SaveProgressModule::takeCloudSave(const Conflict& shown) {
    // The choice panel stays open beneath, so a second press is possible; it must not start a
    // second download.
    if (_downloadingPanel)
        return;
    QCoreLayer* panel = screen::effect("保存进度_正在下载");
    _downloadingPanel = panel;
    _delegate->getTopNode()->addChild(panel);
    screen::play(panel, "加载");
    // The downloading panel is up before the manager is free: with an upload still running, the
    // download starts from onUploadEnd. A start that the manager refuses is shown like a failed
    // fetch.
    doWhenIdle([this, chosen = shown.cloudMaxLevel] {
        if (!ProgressSyncManager::getInstance()->startSyncDownloading(SyncDownloadCommitType::AtNextStart, chosen))
            sayDownloadFailed(kNotFetchedFunction);
    });
}

void SaveProgressModule::keepLocalSave(const std::string& localMaxLevel, const Conflict& shown) {
    const std::int64_t judged = shown.savedMilliseconds;
    forgetCloudSave();
    // The time tells the manager which cloud save the player has turned down.
    doWhenIdle([=] { ProgressSyncManager::getInstance()->startSyncUploading(true, localMaxLevel, 0, judged); });
}

void SaveProgressModule::putChoiceOff() {
    forgetCloudSave();
    // Later uploads may store a conflict again, but checkConflict then goes straight on to its
    // `next`.
    _asksNoMore = true;
}

/// An earlier answer may have downloaded it, and the next start would put it over the local one.
void SaveProgressModule::forgetCloudSave() {
    _conflict.reset();
    stagedSave::drop();
    screen::remove(_choicePanel);
}

/// The choice was between other saves.
void SaveProgressModule::askAnew() {
    closeDownloadingPanel();
    forgetCloudSave();
    // If the cloud keeps its save once more, this ends in a conflict with current values, which
    // the next checkConflict can put to the player.
    upload();
}

/// The choice then also offers to leave both saves as they are.
void SaveProgressModule::sayDownloadFailed(const char* reasonFunction) {
    closeDownloadingPanel();
    // openChoice reads the stored conflict, and an upload that succeeded in the meantime has
    // cleared it.
    if (!_delegate || !_conflict)
        return;
    // The reason is shown on the choice panel, which may have gone with its scene during the
    // download.
    if (!isShown(_choicePanel))
        openChoice();
    _choicePanel->runBehaviacWhitFunName(reasonFunction);
    screen::closeByKeys(_choicePanel, [this] { putChoiceOff(); });
}

void SaveProgressModule::doWhenIdle(std::function<void()> choice) {
    // There is one slot, so a newer answer replaces a waiting one.
    _choice = std::move(choice);
    doChoiceIfIdle();
}

void SaveProgressModule::doChoiceIfIdle() {
    // The slot is emptied before the call. Otherwise the end of the sync that the choice starts
    // would find it still filled and run it again, and onUploadEnd would ignore a new conflict.
    if (_choice && !ProgressSyncManager::getInstance()->isBusy())
        std::exchange(_choice, nullptr)();
}

void SaveProgressModule::closeDownloadingPanel() {
    screen::remove(std::exchange(_downloadingPanel, nullptr));
}

void SaveProgressModule::openRestartPanel() {
    closeDownloadingPanel();
    if (!_delegate)
        return;
    _restartPanel = JhTrovikLayer::createTrovikLayer("保存进度_重启游戏");
    _delegate->getTopNode()->addChild(_restartPanel);
    // The download was started with AtNextStart, so the save takes effect in the next run, and the
    // button ends this one.
    _restartPanel->registerOnNotify([](const TrovikNotifyData& notice) {
        if (notice.name == "点击重试按钮")
            Director::getInstance()->exitProcess();
    });
    _restartPanel->runBehaviacWhitFunName(kStartFunction);
}
