/*
 * Shows a count set from outside, with the countdown hidden, and opens the heart ad box on a
 * click.
 */
#include "Classes/Game/Home/LifeValueNode2.h"

#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/ScreenKit.h"

LifeValueNode2::LifeValueNode2() {
    bindMember("sbxFire", _fire);
}

LifeValueNode2* LifeValueNode2::Layer() {
    return SceneFile("LifeValueNode2").read<LifeValueNode2>();
}

void LifeValueNode2::setLife(int count) {
    // Comes first, because setting the count hides the mark again at the maximum.
    screen::setVisible(plusMark(), true);
    setShownCount(count);
}

void LifeValueNode2::onEnter() {
    LifeCounter::onEnter();
    screen::restartAllAutoPlay(this);
}

void LifeValueNode2::onLifeAddClick() {
    PromptBoxController::getController()->openHeartAdsTest2();
}
