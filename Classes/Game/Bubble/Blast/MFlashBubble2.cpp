/*
 * A flash that a landing shot sets off: its row bursts bubble by bubble, at the moments in the
 * shared time list.
 */
#include "Classes/Game/Bubble/Blast/MFlashBubble2.h"

#include "Classes/Game/Bubble/Blast/BlastArea.h"

using namespace engine;

namespace {

constexpr PowerKind kKind{
    .look = {.item = "FlashBubble2Item", .burst = {"FlashEffect"}, .burstsOnLanding = false},
    .trigger = PowerKind::Trigger::Strike,
    .shotDelay = 0.1f,
};

} // namespace

bool MFlashBubble2::init() {
    return initWithPower(BubbleId::Flash2, kKind);
}

BubbleList MFlashBubble2::getFlashExplodeBubbles(Vec2 cell, float base) {
    return blast::timed(blast::findRow(cell, true), animFlash2TimeList, base);
}

// The row is timed from 0 because `setOff` is given the start separately.
float MFlashBubble2::forceExplode(float time) {
    return blast::setOff(getFlashExplodeBubbles(beginBlast(time), 0), time);
}
