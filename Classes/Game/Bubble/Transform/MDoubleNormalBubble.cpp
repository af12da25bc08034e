/*
 * Lets a double bubble lose its outer skin by changing its id in place, after which it is no
 * longer double and its next burst goes the way of the base class.
 */
#include "Classes/Game/Bubble/Transform/MDoubleNormalBubble.h"

using namespace engine;

namespace {

constexpr BubbleEffect kPeel{"DoubleNormalEffect"};

} // namespace

bool MDoubleNormalBubble::init(int id) {
    return initWithID(id, BubbleMode::Sprite);
}

float MDoubleNormalBubble::forceExplode(float time) {
    if (!isDouble())
        return MBubble::forceExplode(time);
    after(time, [this] { changeState(); });
    return time;
}

void MDoubleNormalBubble::changeState() {
    // The bubble may have left the grid during the delay, and then there is nothing left to peel.
    if (!isOnGrid())
        return;
    setID(BubbleId::colorOf(getID()));
    setExploding(false);
    playEffect(kPeel);
}

float MDoubleNormalBubble::explodeFlash(float time) {
    if (!isDouble() || !isOnGrid())
        return explode(time);
    shedCoverAfter(time);
    // Calls the base version on purpose, since the override above would peel the skin and leave
    // the inner bubble.
    return MBubble::forceExplode(time);
}

void MDoubleNormalBubble::explodeEffect() {
    if (!isDouble())
        MBubble::explodeEffect();
}

void MDoubleNormalBubble::explodeScore(float time) {
    if (!isDouble())
        MBubble::explodeScore(time);
}

void MDoubleNormalBubble::dropExplodeEffect() {
    playEffectOnScreen(kPeel);
    MBubble::dropExplodeEffect();
}
