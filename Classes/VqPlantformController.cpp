/*
 * Reacts to ad events: it opens ad panels, holds them back while the title is loading, and pays
 * for a watched video. Launch and return ads open after a short delay. The reward runs in two
 * steps, first a show over the level and then the payment, and a level or an effect that cannot be
 * had leads straight to the payment. The flag for the finished loading animation is set from
 * outside and decides whether launch and interstitial ads open.
 */
#include "Classes/VqPlantformController.h"

#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Scene/GameSceneOrder.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/NativeUtils.h"
#include "Classes/Tool/QCoreLayer.h"
#include "engine/base/Strings.h"
#include "engine/text/Label.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/KivAdLayerController.h"

using namespace engine;

namespace {

/// Lets the game draw again after an ad before something opens on top of it.
constexpr float kAfterAdDelay = 0.1f;
// Used for the label and for the payment, so that the number shown is the number added.
constexpr int kRewardShots = 10;
constexpr const char* kRewardTimeline = "4";

} // namespace

VqPlantformController* VqPlantformController::getInstance() {
    static auto* controller = new VqPlantformController;
    return controller;
}

void VqPlantformController::onAdGameLaunchCallBack(const std::string& content) {
    _gameLaunchReported = true;
    const auto open = [content](float) { PromptBoxController::getController()->openAdsLayer(content); };
    // Before the loading animation is done only the flag above records the event; the content is
    // not kept.
    if (_loadingAnimDone)
        CoreFunc::DelaySchedule(open, this, kAfterAdDelay);
}

void VqPlantformController::onEnterForegroundAds() {
    if (IsHaveFaceBookAd("GameBackground"))
        openReturnAd();
}

void VqPlantformController::openReturnAd() {
    const auto open = [this](float) {
        // Its panel and its buttons are on the sheets that the title waits for.
        const MMainUsedScene* title = TzSceneMng::getInstance()->getUIScene();
        // While the title still has its loading layer, the check schedules itself again. If
        // loading ends 0.25 seconds after the return, the checks at about 0.1 and 0.2 only wait
        // and the one at 0.3 opens the layer.
        if (title && title->getLoadingLayer())
            openReturnAd();
        else
            PromptBoxController::getController()->openLoadingAdsLayer();
    };
    CoreFunc::DelaySchedule(open, this, kAfterAdDelay);
}

void VqPlantformController::onVideoFinishCallBack(const std::string&) {
    CoreFunc::DelaySchedule([this](float) { onVideoFinishCallBackFinish1(); }, this, kAfterAdDelay);
}

void VqPlantformController::onVideoFinishCallBackFinish1() {
    auto* scene = TzSceneMng::getInstance()->getGameScene();
    auto* effect = scene ? QCoreLayer::Layer("AddBubbleEffect") : nullptr;
    // The video has been watched: it pays with or without the show.
    if (!effect || effect->getAnimTime(kRewardTimeline) == 0)
        return onVideoFinishCallBackFinish2();

    CoreFunc::swallowTouches(effect);
    if (auto* label = effect->getSbxVarByName<Label>("font1"))
        label->setString(format("+%d", kRewardShots));
    scene->addChild(effect, GameSceneOrder::kPrompt);
    // The payment waits for the end of the timeline, and the effect is taken off the scene first.
    effect->playAnimN(kRewardTimeline, [this](Node* shown) {
        shown->removeFromParent();
        onVideoFinishCallBackFinish2();
    });
}

void VqPlantformController::onVideoFinishCallBackFinish2() {
    GameCenterController::getInstance()->setGameStatus(GameCenterController::GameStatus::Resumed);
    GameModelController::getInstance()->addBubbleNum(kRewardShots);
    // The reward can arrive here without a scene: the shots are added all the same, and only the
    // refresh of the launcher needs one.
    const auto* scene = TzSceneMng::getInstance()->getGameScene();
    if (auto* launcher = scene ? scene->getShootLayer() : nullptr)
        launcher->refreshShootBubble();
}

void VqPlantformController::kivInterstitialAdCallback(const std::string& position) {
    auto* houseAds = KivAdLayerController::getInstance();
    // With the loading animation unfinished the layer is only marked as waiting, which
    // isKivInterstitialAdWaitShow reports; otherwise the mark is cleared before the layer opens.
    houseAds->setIsKivInterstitialAdLayerWaitShow(!_loadingAnimDone);
    if (_loadingAnimDone)
        houseAds->openCallbackAdLayer(position);
}

bool VqPlantformController::isKivInterstitialAdWaitShow() const {
    return KivAdLayerController::getInstance()->isKivInterstitialAdLayerWaitShow();
}
