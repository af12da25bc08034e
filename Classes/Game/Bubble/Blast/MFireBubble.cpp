/*
 * Runs a fire's blast over two rings, with a delay that grows by ring, and shakes the screen with
 * its effect. forceExplode() collects and times the bubbles first, then sets them off relative to
 * the given time.
 */
#include "Classes/Game/Bubble/Blast/MFireBubble.h"

#include "Classes/Game/Bubble/Blast/BlastArea.h"

using namespace engine;

namespace {

constexpr PowerKind kKind{
    .look = {.item = "FireBubbleItem",
             .idle = "normal",
             .burst = {"NormalEffect109"},
             .burstTime = 25.0f / 30,
             .preloadSounds = {"baozha.mp3"}},
    .trigger = PowerKind::Trigger::StayingShot,
    .scoresAsItem = true,
};

} // namespace

bool MFireBubble::init() {
    return initWithPower(BubbleId::Fire, kKind);
}

BubbleList MFireBubble::getFireExplodeBubbles(Vec2 cell, float base) {
    return blast::timed(blast::findTwoRings(cell), animFireTimeList, base);
}

float MFireBubble::forceExplode(float time) {
    // With time 1, the second ring goes off at about 1.27, which is also the least this returns if
    // that ring holds a bubble.
    const float end = blast::setOff(getFireExplodeBubbles(beginBlast(time), 0), time);
    playBlastSound();
    playToxinBubbleAnim();
    return end;
}

void MFireBubble::explodeEffect() {
    MBubble::explodeEffect();
    shakeScreen();
}
