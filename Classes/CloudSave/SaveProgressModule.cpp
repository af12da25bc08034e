#include "Classes/CloudSave/SaveProgressModule.h"

#include "Classes/CloudSave/SaveProgressUI.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/QCoreLayer.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/scene/Director.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncManager.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ThirdPartyLogin.h"
#include "nimbrel/script/host/JhTrovikLayer.h"

#include <ctime>

using namespace engine;
using namespace GorvanSDK;

namespace {

constexpr const char* kStartFunction = "初始化";

class ProgressSyncDelegateImpl : public ProgressSyncDelegate {
    void onUploadFinish(const SaveSnapshotResult& result) override {
        if (!result.success && result.onConflict)
            SaveProgressModule::getInstance()->onProgressDataConflict(result);
    }

    void onDownloadFinish(const LoadSnapshotResult& result) override {
        if (result.success)
            SaveProgressModule::getInstance()->openRestartPanel();
        else
            SaveProgressModule::getInstance()->closeDownloadingPanel();
    }
};

} // namespace

void SaveProgressModule::init(std::unique_ptr<SaveProgressDelegate> delegate) {
    _delegate = std::move(delegate);
    auto* manager = ProgressSyncManager::getInstance();
    manager->setEnable(true);
    manager->registerProgressSyncDelegate("ProgressSync", std::make_unique<ProgressSyncDelegateImpl>());
}

void SaveProgressModule::checkLoginStatus() {
    check3PTLoginStatus(ThirdPartyPlatform::GameService,
                        [this](const ThirdPartyLogInResult& result) { _loggedIn = result.success; });
}

void SaveProgressModule::loginGoogle() {
    try3PTLogin(ThirdPartyPlatform::GameService, [this](const ThirdPartyLogInResult& result) {
        _loggedIn = result.success;
        ProgressSyncManager::getInstance()->startSyncUploading(false, std::to_string(_delegate->getMaxLevel()), 0);
    });
}

void SaveProgressModule::openLoginPanel(const std::function<void(bool)>& callback) {
    SaveProgressUI* prompt = SaveProgressUI::create();
    _delegate->getTopNode()->addChild(prompt);
    prompt->show(callback);
}

void SaveProgressModule::onProgressDataConflict(const SaveSnapshotResult& result) {
    if (!_delegate || std::strtoll(result.onConflictDescription.c_str(), nullptr, 10) <= _delegate->getMaxLevel())
        return;
    const std::time_t seconds = result.onConflictLastModified / 1000;
    std::tm date{};
    if (!gmtime_r(&seconds, &date))
        return log::error("Failed to convert UTC time.");
    _conflicts.push_back(
        {format("%d-%d-%d", date.tm_year + 1900, date.tm_mon + 1, date.tm_mday), result.onConflictDescription});
}

void SaveProgressModule::checkConflict(const std::function<void()>& next) {
    if (!_delegate || _conflicts.empty()) {
        if (next)
            next();
        return;
    }
    // The map asks twice on the way back from a level, and one answer must settle both.
    screen::remove(_choicePanel);
    JhTrovikLayer* panel = JhTrovikLayer::createTrovikLayer("保存进度_选择存档");
    _choicePanel = panel;
    _delegate->getTopNode()->addChild(panel);

    const std::string localMaxLevel = std::to_string(_delegate->getMaxLevel());
    panel->setCoderDataVar("P-云存档上传时间", _conflicts.back().uploadDate);
    panel->setCoderDataVar("P-云存档最大关卡", _conflicts.back().cloudMaxLevel);
    panel->setCoderDataVar("P-本地最大关卡", localMaxLevel);
    panel->registerOnNotify([this, localMaxLevel](const TrovikNotifyData& notice) {
        if (notice.name != "点击确认按钮")
            return;
        if (notice.parameter == "线上存档")
            takeCloudSave();
        else if (notice.parameter == "本地存档")
            keepLocalSave(localMaxLevel);
    });
    panel->runBehaviacWhitFunName(kStartFunction);
}

/// The choice stays beneath, for a download that is refused or fails.
void SaveProgressModule::takeCloudSave() {
    if (!ProgressSyncManager::getInstance()->startSyncDownloading(SyncDownloadCommitType::AtNextStart))
        return;
    QCoreLayer* panel = screen::effect("保存进度_正在下载");
    _downloadingPanel = panel;
    _delegate->getTopNode()->addChild(panel);
    screen::play(panel, "加载");
}

void SaveProgressModule::keepLocalSave(const std::string& localMaxLevel) {
    _conflicts.clear();
    // An earlier answer may have downloaded the cloud save, which the next start would put over this one.
    setCommitMode(SyncDownloadCommitType::None);
    ProgressSyncManager::getInstance()->startSyncUploading(true, localMaxLevel, 0);
    screen::remove(_choicePanel);
}

void SaveProgressModule::closeDownloadingPanel() {
    screen::remove(std::exchange(_downloadingPanel, nullptr));
}

void SaveProgressModule::openRestartPanel() {
    closeDownloadingPanel();
    if (!_delegate)
        return;
    JhTrovikLayer* panel = JhTrovikLayer::createTrovikLayer("保存进度_重启游戏");
    _delegate->getTopNode()->addChild(panel);
    panel->registerOnNotify([](const TrovikNotifyData& notice) {
        if (notice.name == "点击重试按钮")
            Director::getInstance()->exitProcess();
    });
    panel->runBehaviacWhitFunName(kStartFunction);
}
