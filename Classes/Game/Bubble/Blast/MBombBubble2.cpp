/*
 * Blasts a cell and its neighbours by distance, but takes bubbles with the Bomb2 id off the list
 * before setting it off.
 */
#include "Classes/Game/Bubble/Blast/MBombBubble2.h"

#include "Classes/Game/Bubble/Blast/BlastArea.h"

using namespace engine;

namespace {

constexpr PowerKind kKind{
    .look = {.item = "BombBubble2Item",
             .idle = "normal1",
             .burst = {"NormalEffect152"},
             .burstsOnLanding = false,
             .burstTime = 0.7f},
    .trigger = PowerKind::Trigger::Strike,
    .scoresAsItem = true,
};

} // namespace

bool MBombBubble2::init() {
    return initWithPower(BubbleId::Bomb2, kKind);
}

BubbleList MBombBubble2::getBombExplodeBubbles(Vec2 cell, float base) {
    return blast::timed(blast::findNeighbors(cell), animBomb2TimeList, base);
}

float MBombBubble2::forceExplode(float time) {
    BubbleList hit = getBombExplodeBubbles(beginBlast(time), 0);
    // The search has already marked these bubbles, and they stay marked. The filter is not part of
    // getBombExplodeBubbles(), so the bomb stages of a combined bubble do hit them.
    std::erase_if(hit, [](const MBubble* bubble) { return bubble->getID() == BubbleId::Bomb2; });
    const float end = blast::setOff(hit, time);
    playBlastSound();
    removeRelatedBubbleSnow();
    playToxinBubbleAnim();
    return end;
}
