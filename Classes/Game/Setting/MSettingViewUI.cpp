/*
 * Runs the settings of the home screen: the constructor ties scene-file names to members and
 * handlers, Layer reads the file, and setContent then fills in what depends on the SDK and the
 * sign-in state. The two closing paths differ in their timeline and in what follows; both first
 * have MSettingController empty its slot.
 */
#include "Classes/Game/Setting/MSettingViewUI.h"

#include "Classes/CloudSave/SaveProgressModule.h"
#include "Classes/Game/GameUI/NoNetworkLayer.h"
#include "Classes/Game/PromptBox/EvaluateController.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Game/Setting/MSettingController.h"
#include "Classes/Tool/NativeUtils.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"

using namespace engine;

MSettingViewUI::MSettingViewUI() {
    bindMember("btn_privacy", _privacyButton);
    bindMember("登录", _signInCaption);
    bindMember("登出", _signedInCaption);
    bindControl("onCloseClick", &MSettingViewUI::onCloseClick);
    bindControl("onShareClick", &MSettingViewUI::onShareClick);
    bindControl("onSaveProcessClick", &MSettingViewUI::onSaveProcessClick);
    bindControl("onEvaluateClick", [] { EvaluateController::getInstance()->open(true); });
    bindControl("onExitClick", [] { PromptBoxController::getController()->askToExitAfterAd(); });
    bindControl("onPrivacyClick", [] { GorvanSdk::getInstance()->showGDPRPrivacySettings(); });
    bindControl("onSettingClick", [] {});
}

MSettingViewUI* MSettingViewUI::Layer() {
    auto* settings = SceneFile("SettingLayerUI").with<MSettingViewUI>("MSettingViewUI").read<MSettingViewUI>();
    if (settings)
        settings->setContent();
    return settings;
}

void MSettingViewUI::setContent() {
    setKeyboardEnabled(false);
    screen::play(this, "set_game_open");
    screen::setVisible(_privacyButton, GorvanSdk::getInstance()->isPrivacySettingsButtonEnabled());
    // Asks for the sign-in state only while the player is not known to be signed in. The captions
    // are set right after, so an answer that comes later shows only when updateLoginBtn is called
    // again.
    if (SaveProgressModule* cloud = SaveProgressModule::getInstance(); !cloud->isLoginGoogle())
        cloud->checkLoginStatus();
    updateLoginBtn();
}

void MSettingViewUI::updateLoginBtn() {
    const bool signedIn = SaveProgressModule::getInstance()->isLoginGoogle();
    screen::setVisible(_signInCaption, !signedIn);
    screen::setVisible(_signedInCaption, signedIn);
}

void MSettingViewUI::playCloseAnim() {
    closeWith("set_game_close", [] { MSettingController::getController()->closeViewUIFinish(); });
}

float MSettingViewUI::closeUIByEvaluate() {
    // The same name feeds closeWith and getAnimTime, so the answer is the length of the timeline
    // being played. The slot is emptied before the rate-us dialog opens.
    const std::string timeline = "set_game_close2";
    closeWith(timeline, [] {
        MSettingController::getController()->closeViewUIFinish();
        EvaluateController::getInstance()->open(true);
    });
    return getAnimTime(timeline);
}

void MSettingViewUI::onCloseClick(Ref* button) {
    // A second tap during the closing timeline would start the closing again.
    screen::setEnabled(button, false);
    playCloseAnim();
}

void MSettingViewUI::onShareClick() {
    // Sharing is the `next` of the interstitial, so it also comes when no ad is shown; offline, a
    // notice takes its place.
    if (IsNetwork())
        screen::showInterstitial("Before", ShowOtherShare);
    else if (Node* notice = NoNetworkLayer::Layer())
        getParent()->addChild(notice, getLocalZOrder()); // Its usual place lies under this dialog.
}

void MSettingViewUI::onSaveProcessClick() {
    // The closing does not wait for the outcome of the sign-in panel, since no `next` is given.
    screen::showSignIn();
    playCloseAnim();
}
