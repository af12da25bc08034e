#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/UnityEventManager.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/kivlog.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdTimeCountUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthLogSender.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/SyncHistory.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "gorvan_sdk/GorVanClass/KivMusic.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LevelActionStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanRetained.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/ServerSendController.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/UserBehaviorData.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"
#include "gorvan_sdk/GorVanClass/Tool/LogManager.h"
#include "gorvan_sdk/GorVanClass/Tool/Stopwatches.h"

#include <algorithm>

namespace stopwatch = gorvan::stopwatch;

namespace {

/// Adds what has been played since the last addition, and counts anew. Nobody plays for ten hours on end.
void addPlayTime() {
    constexpr int kLongestStretch = 36000;
    auto* tool = GorvanTool::getInstance();
    const int seconds = std::min(tool->getIntervalTimeForStart(stopwatch::kGame), kLongestStretch);
    GorvanFile::getInstance()->addGameTotalTimeSec(seconds);
    GorvanUserData::getInstance()->addCurPlayGameTimeSec(seconds);
    tool->setStartTime(stopwatch::kGame);
}

int levelSeconds() {
    return GorvanTool::getInstance()->getIntervalTimeForStart(stopwatch::kLevel);
}

bool isAdOnScreen() {
    return ad::AdUtils::shared()->getAdShowing() || ad::AdUtils::shared()->getAdShowingVideo();
}

std::string describeShot(const UserBehaviorData& behavior) {
    const int number = behavior.getCurShootStepNum();
    const std::string& listed = behavior.getCurMoveTimeMsecString();
    const std::string moveTimes = listed.substr(0, listed.size() - 1);
    const engine::Vec2 min = behavior.getCurAreaMinVec2();
    const engine::Vec2 max = behavior.getCurAreaMaxVec2();
    return engine::format("%s%d,%d,%s@%d,%d,%d,%d,%d,%d,%d,%d,%d", number == 1 ? "" : ",", number,
                          GorvanTool::getInstance()->getIntervalTimeMsecForStart(stopwatch::kShot), moveTimes.c_str(),
                          static_cast<int>(min.x), static_cast<int>(min.y), static_cast<int>(max.x),
                          static_cast<int>(max.y), behavior.getCurClickSwapNum(), behavior.getCurShootCollisionNum(),
                          behavior.getCurShootExplodeNum(), behavior.getCurShootDropNum(),
                          behavior.getCurContinueShootNum());
}

} // namespace

void GorvanSdk::enterBackground() {
    auto* behavior = UserBehaviorData::getInstance();
    ServerSendController::getInstance()->resetAllOnPause();
    ad::AdUtils::shared()->onPause();
    gtuser2::GTUser::getInstance()->onPause();
    ad::AdWorthLogSender::getInstance()->onAppPause();
    ad::AdTimeCountUtils::getInstance()->onAppPause();
    addPlayTime();
    GameTimeDataMonitor::getInstance()->onApplicationPause();
    LevelActionStatistics::getInstance()->onPause();
    behavior->sendUserInfo();
    behavior->sendGameOutInfo(false);
    behavior->sendPlayLevelInfo();
    GorvanRetained::getInstance()->applicationOnPause();
    GorvanSDK::SyncHistory::getInstance()->meetAnyCloud(); // An upload may still be on its way.
    if (!isAdOnScreen())
        kivAnalytics::KivGoogleAnalytics::getInstance()->onAppPause();
    _isPaused = true;
    kivlog::onPause();
}

void GorvanSdk::enterForeground() {
    if (_isPaused && !isAdOnScreen())
        kivAnalytics::KivGoogleAnalytics::getInstance()->onAppResume();
    _isPaused = false;
    // First of all, for the ads' rules ask how long the player has played.
    GorvanTool::getInstance()->setStartTime(stopwatch::kGame);
    ad::AdUtils::shared()->onResume();
    GameTimeDataMonitor::getInstance()->onApplicationResume();
    gtuser2::GTUser::getInstance()->onResume();
    ad::AdWorthLogSender::getInstance()->onAppResume();
    ad::AdTimeCountUtils::getInstance()->onAppResume();
    GorvanRetained::getInstance()->applicationOnResume();
    UnityEventManager::GetUnityEventManager()->scanUnityEventLogSend();
    GorvanSDK::SyncHistory::getInstance()->meetAnyCloud();
    kivlog::onResume();
    QZHotUpdate::HotUpdateController::getInstance()->onResume();
}

void GorvanSdk::becomeActive() {
    gorvan::KivMusic::getInstance()->onAppBecomeActive();
}

void GorvanSdk::levelStart(int level) {
    auto* behavior = UserBehaviorData::getInstance();
    GorvanTool::getInstance()->setStartTime(stopwatch::kLevel);
    GorvanFile::getInstance()->addPlayNumForLevel(level);
    GameTimeDataMonitor::getInstance()->onLeverStartOrEnd();
    behavior->resetCurShootStepNum();
    behavior->setCurLevelStar(0);
    behavior->setCurGameState(0);
    behavior->resetCurAreaVer2();
    behavior->sendPlayLevelInfo();
}

void GorvanSdk::levelEnd(int level, int endState) {
    auto* behavior = UserBehaviorData::getInstance();
    ad::AdConfig::autoCheckPrivacyBanner(level);
    const int seconds = levelSeconds();
    GorvanFile::getInstance()->addLevelTotalTimeSec(seconds);
    behavior->setCurPlayLevelTimeSec(seconds);
    behavior->setCurGameState(endState);
    behavior->sendPlayLevelInfo();
    addPlayTime();
    behavior->sendUserInfo();
    behavior->sendGameOutInfo(false);
    GameTimeDataMonitor::getInstance()->onLeverStartOrEnd();
}

void GorvanSdk::levelShootStart() {
    auto* behavior = UserBehaviorData::getInstance();
    behavior->addCurShootStepNum();
    GorvanTool::getInstance()->setStartTimeMsec(stopwatch::kShot);
    behavior->setCurPlayLevelTimeSec(levelSeconds());
    behavior->resetCurMoveTimeMsecString();
    behavior->resetCurClickSwapNum();
    behavior->resetCurShootCollisionNum();
    behavior->resetCurShootExplodeNum();
    behavior->resetCurShootDropNum();
    behavior->resetCurContinueShootNum();
    behavior->resetCurShootScoreNum();
    GameTimeDataMonitor::getInstance()->onLeverStartOrEnd();
}

void GorvanSdk::levelShootEnd() {
    auto* behavior = UserBehaviorData::getInstance();
    const auto* user = GorvanUserData::getInstance();
    const int level = user->getCurLevel();
    behavior->addLevelInfoForShootStep(level, user->getPlayNumForLevel(level), describeShot(*behavior));
    GameTimeDataMonitor::getInstance()->onLeverStartOrEnd();
    behavior->resetCurAreaVer2();
}

void GorvanSdk::setLogMode(bool on) {
    GorvanTool::SetLogMode(on);
    GorvanPlatform::setLogMode(on);
    if (!on)
        gorvan::LogManager::getInstance()->setAllLogMode(gorvan::kLogError);
}

bool GorvanSdk::isLogMode() const {
    return GorvanTool::IsLogMode();
}

bool GorvanSdk::isPrivacySettingsButtonEnabled() const {
    return ad::AdConfig::shouldShowGDPR();
}

void GorvanSdk::showGDPRPrivacySettings() {
    ad::AdConfig::manualShowGDPRBanner();
}

void GorvanSdk::requestATTPermission() {
    GorvanPlatform::requestATTPermission();
}

int GorvanSdk::getATTAuthorizationStatus() const {
    return GorvanPlatform::getATTAuthorizationStatus();
}
