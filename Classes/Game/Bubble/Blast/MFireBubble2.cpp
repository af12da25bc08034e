/*
 * Blasts two rings round a cell with its own table of delays. The static search also serves the
 * fire stages of combined bubbles, which pass their stage time as the base.
 */
#include "Classes/Game/Bubble/Blast/MFireBubble2.h"

#include "Classes/Game/Bubble/Blast/BlastArea.h"

using namespace engine;

namespace {

constexpr PowerKind kKind{
    .look = {.item = "FireBubble2Item", .burst = {"Fire2Effect"}, .burstsOnLanding = false},
    .trigger = PowerKind::Trigger::Strike,
};

} // namespace

bool MFireBubble2::init() {
    return initWithPower(BubbleId::Fire2, kKind);
}

BubbleList MFireBubble2::getFireExplodeBubbles(Vec2 cell, float base) {
    return blast::timed(blast::findTwoRings(cell), animFire2TimeList, base);
}

float MFireBubble2::forceExplode(float time) {
    const float end = blast::setOff(getFireExplodeBubbles(beginBlast(time), 0), time);
    playBlastSound();
    playToxinBubbleAnim();
    return end;
}
