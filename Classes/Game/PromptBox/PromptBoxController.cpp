/*
 * Opens each kind of box through a slot of its own, with a scene, a z-order and a builder. It also
 * paces two kinds of ads: the launch ad by the number of plays, and the game-over ads by
 * _gameOverAdsUsed, which both limits them and names the next placement. playFbAd() decides and
 * schedules, and playFbAdDelay() opens the ad and counts it.
 */
#include "Classes/Game/PromptBox/PromptBoxController.h"

#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/PromptBox/Add5BubbleLayer.h"
#include "Classes/Game/PromptBox/ExitWarnBlock.h"
#include "Classes/Game/PromptBox/NativeAd/FbNativeAds.h"
#include "Classes/Game/PromptBox/NativeAd/GameExitAdsLayer.h"
#include "Classes/Game/PromptBox/NativeAd/HeartAdsTest2.h"
#include "Classes/Game/PromptBox/NativeAd/LoadingAdsLayer.h"
#include "Classes/Game/PromptBox/NativeAd/MAdsLayer.h"
#include "Classes/Game/PromptBox/WarnLayer.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/NativeUtils.h"
#include "engine/base/Strings.h"
#include "engine/scene/Scene.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

constexpr int kPlaysPerLaunchAd = 15;
constexpr int kFirstCountedLevel = 15;
constexpr int kGameOverAds = 3;
constexpr int kGameOverAdLooks = 4;
constexpr int kFirstLevelWithGameOverAds = 6;

std::string gameOverPlacement(int adsUsed) {
    // Placements count from 1, so with no ad used the name is "GameFinish1".
    return format("GameFinish%d", adsUsed + 1);
}

} // namespace

PromptBoxController* PromptBoxController::getController() {
    static auto* controller = new PromptBoxController;
    return controller;
}

void PromptBoxController::close(const Slot& slot) {
    // The slot stays filled while the closing timeline runs; the box's own finish call empties it.
    if (Dialog* box = slot.get())
        box->playCloseAnim();
}

void PromptBoxController::openWarnLayer(const std::string& text) {
    if (Dialog* box = _warning.open(screen::frontScene(), kBoxZ, [] { return WarnLayer::Layer("WifiPrompt"); }))
        screen::setText(box->getSbxVarByName<Label>("label"), text);
}

void PromptBoxController::OpenExitWarnBlock() {
    _exitQuestion.open(screen::uiScene(), kBoxZ, &ExitWarnBlock::Layer);
}

void PromptBoxController::askToExitAfterAd() {
    screen::showInterstitial("Before", [this] { OpenExitWarnBlock(); });
}

void PromptBoxController::openAdd5BubbleLayer() {
    _shotOffer.open(screen::gameScene(), kBoxZ, &Add5BubbleLayer::Layer);
    // Without a game scene there is no level to fail, so an empty slot matters only when there is
    // one.
    if (screen::gameScene() && !_shotOffer.isOpen())
        GameCenterController::getInstance()->gameFailed();
}

void PromptBoxController::openHeartAdsTest2() {
    _heartAd.open(screen::uiScene(), kBoxZ, &HeartAdsTest2::Layer);
}

void PromptBoxController::openAdsLayer(const std::string& content) {
    _launchAd.open(screen::frontScene(), kBoxZ, [&] { return MAdsLayer::Layer("GameLaunch", content); });
}

void PromptBoxController::openLoadingAdsLayer() {
    _returnAd.open(screen::frontScene(), kBoxZ, &LoadingAdsLayer::Layer);
}

void PromptBoxController::openGameExitAdsLayer() {
    _exitAd.open(screen::uiScene(), kBoxZ, &GameExitAdsLayer::Layer);
}

void PromptBoxController::openFbGameOverAds(const std::string& placement) {
    _gameOverAd.open(screen::gameScene(), kBoxZ, [&] {
        // Day 6 gives 6 % 4 = 2 and the file "FBNativeAd_2". The max() keeps a negative day from
        // giving a negative remainder.
        const int look = std::max(getCurIntervalLoginDay(), 0) % kGameOverAdLooks;
        return FbNativeAds::Layer(format("FBNativeAd_%d", look), placement);
    });
}

bool PromptBoxController::isAdsLayerShow() const {
    // True until setIsFirstShow(true); after that the ad must be wanted and the plays a multiple
    // of 15, where 0 counts too.
    return !_launchAdShown || (_launchAdWanted && _plays % kPlaysPerLaunchAd == 0);
}

void PromptBoxController::setPlayTimes(int plays) {
    // Below level 15 the count stays as it is, for addPlayTimes() and subPlayTimes() as well.
    if (GameModelController::getInstance()->getGameLevel() >= kFirstCountedLevel)
        _plays = plays;
}

bool PromptBoxController::playFbAd(float delay) {
    if (MPlayerData::getInstance()->getLastLevel() < kFirstLevelWithGameOverAds || _gameOverAdsUsed >= kGameOverAds)
        return false;
    const std::string placement = gameOverPlacement(_gameOverAdsUsed);
    if (!isFacebookNativeRandomAd(placement)) {
        // A declined placement is used up, so the next call asks for the following one. An ad that
        // is merely not loaded keeps its turn.
        ++_gameOverAdsUsed;
        return false;
    }
    if (!isFacebookNativeAdLoaded(placement))
        return false;
    CoreFunc::DelaySchedule([this](float) { playFbAdDelay(); }, this, delay);
    return true;
}

void PromptBoxController::playFbAdDelay() {
    // Checked again because the count may have grown during the delay. With 2 used this opens
    // "GameFinish3" and leaves the count at 3.
    if (_gameOverAdsUsed < kGameOverAds)
        openFbGameOverAds(gameOverPlacement(_gameOverAdsUsed++));
}
