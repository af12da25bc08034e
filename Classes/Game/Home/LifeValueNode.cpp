/*
 * Adds the countdown to what the shared counter switches on and off, and sends a click on the "+"
 * to the heart dialog, or to a warning when there is no network.
 */
#include "Classes/Game/Home/LifeValueNode.h"

#include "Classes/Game/HertSytem/HertController.h"
#include "Classes/Game/Home/LifeClock.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/GetText.h"
#include "Classes/Tool/NativeUtils.h"

LifeValueNode::LifeValueNode() {
    bindMember("nut1", _heart);
}

LifeValueNode* LifeValueNode::Layer() {
    return SceneFile("LifeValueNode").read<LifeValueNode>();
}

void LifeValueNode::showRefill(bool shown) {
    LifeCounter::showRefill(shown);
    showCountdown(shown);
}

void LifeValueNode::updateInfoManual() {
    // The refresh shows the mark again whenever lives are missing, so a mark hidden beforehand is
    // noted here and hidden again.
    const bool markWasHidden = plusMark() && !plusMark()->isVisible();
    LifeCounter::updateInfoManual();
    if (markWasHidden)
        plusMark()->setVisible(false);
}

void LifeValueNode::onLifeAddClick() {
    if (IsNetwork())
        HertController::getInstance()->openHeartVideoLayer();
    else
        PromptBoxController::getController()->openWarnLayer(GetText::Shared()->getStr(lifeClock::kNoNetworkText));
}
