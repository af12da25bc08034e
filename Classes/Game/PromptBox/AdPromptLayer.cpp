/*
 * Puts the question and passes the answer on. Both buttons end in answer(), which disables the
 * tapped button, starts the closing timeline, sets the controller's count back to 0 and sends an
 * analytics event. The button that stops the ads tells the controller so first.
 */
#include "Classes/Game/PromptBox/AdPromptLayer.h"

#include "Classes/Game/PromptBox/AdPromptController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/NativeUtils.h"

using namespace engine;

AdPromptLayer::AdPromptLayer() {
    bindText("lbInfo", "1086");
    bindText("lbHelp", "1087");
    bindText("lbCloseAd", "1088");
    bindControl("onCloseAdClick", &AdPromptLayer::onCloseAdClick);
    bindControl("onHelpClick", &AdPromptLayer::onHelpClick);
}

AdPromptLayer* AdPromptLayer::Layer() {
    return SceneFile("Hlep_Us").read<AdPromptLayer>();
}

/// Only its buttons answer the question.
void AdPromptLayer::onLoaded() {
    setKeyboardEnabled(false);
    umEvent("AdPromptOpen");
}

void AdPromptLayer::onEnter() {
    Dialog::onEnter();
    SetBannerOffsetForPosition("105");
}

void AdPromptLayer::playCloseAnim() {
    // The controller takes the prompt away, rather than the prompt removing itself, because its
    // close() also resets the banner offset.
    closeWith("close", [] { AdPromptController::getInstance()->close(); });
}

void AdPromptLayer::onCloseAdClick(Ref* button) {
    AdPromptController::getInstance()->closeCurrentDayAd();
    answer(button, "AdPromptCloseAd");
}

void AdPromptLayer::answer(Ref* button, const char* event) {
    screen::setEnabled(button, false);
    playCloseAnim();
    AdPromptController::getInstance()->adPromptCount(0);
    umEvent(event);
}
