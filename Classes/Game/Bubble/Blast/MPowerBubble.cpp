/*
 * Turns a `PowerKind` into behaviour: the trigger decides which of the two strike callbacks sets
 * the bubble off, and the other answers 0. A bubble that is itself the shot goes off in
 * `validate`, whatever its trigger.
 */
#include "Classes/Game/Bubble/Blast/MPowerBubble.h"

#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/Sound.h"

bool MPowerBubble::initWithPower(int id, const PowerKind& power) {
    // Only the address is kept, so the kind must outlive the bubble, as a constant at namespace
    // scope does.
    _power = &power;
    return initWithKind(id, power.look);
}

MBubble* MPowerBubble::copy() {
    MBubble* shot = MBubLoader::matchBubble(getID());
    if (shot)
        shot->setIsPowerShootBubble(_power->scoresAsItem);
    return shot;
}

float MPowerBubble::validate() {
    setShootComboState(BubbleComboState::Keep);
    return explode(_power->shotDelay);
}

float MPowerBubble::onStriked(int) {
    return _power->trigger == PowerKind::Trigger::Strike ? explode(_power->triggerDelay) : 0;
}

float MPowerBubble::onAfterExplodeStrike(int) {
    return _power->trigger == PowerKind::Trigger::StayingShot ? explode(_power->triggerDelay) : 0;
}

engine::Vec2 MPowerBubble::beginBlast(float time) {
    setIsValid(true);
    setOpacity(255);
    // Named by its class, since a virtual call would come back to the override that called this.
    MBubble::forceExplode(time);
    clearAllSelected();
    return gridLocation();
}

void MPowerBubble::playBlastSound() {
    Sound::Shared()->playSoundEffect("_ba_bomb.mp3");
}

void MPowerBubble::shakeScreen() {
    if (MNorGameScene* scene = stage::scene())
        scene->shakeScreen();
}
