/*
 * Clears a row with a flash that runs outwards from its cell, each bubble delayed by its distance.
 * The effect can be played in two ways, and both pass through leaveTrails() so that the sparks
 * stay behind the moving emitters.
 */
#include "Classes/Game/Bubble/Blast/MFlashBubble.h"

#include "Classes/Game/Bubble/Blast/BlastArea.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/draw/ParticleSystem.h"

using namespace engine;

namespace {

constexpr PowerKind kKind{
    .look = {.item = "ball_101Item",
             .idle = "normal",
             .burst = {"NormalEffect101", "open", "_flash.mp3"},
             .burstTime = 4.0f / 3},
    .trigger = PowerKind::Trigger::StayingShot,
    .shotDelay = 0.1f,
    .triggerDelay = 0.1f,
};

/// The emitters race along the row and leave their sparks behind.
void leaveTrails(CreateBubbleItem* effect) {
    // Without an effect, or without an emitter of that name, the loop changes nothing.
    for (const char* name : {"quad1", "quad2"}) {
        if (auto* emitter = effect ? effect->getByName<ParticleSystem>(name) : nullptr)
            emitter->setPositionType(ParticleSystem::PositionType::Free);
    }
}

} // namespace

bool MFlashBubble::init() {
    return initWithPower(BubbleId::Flash, kKind);
}

// Passing false keeps chained bubbles out of the row, besides the sleeping and arriving ones.
BubbleList MFlashBubble::getFlashExplodeBubbles(Vec2 cell, float base) {
    return blast::timed(blast::findRow(cell, false), animFlashTimeList, base);
}

float MFlashBubble::forceExplode(float time) {
    float end = time;
    // Does the work of blast::setOff() by hand, because the bubbles must go off through
    // explodeFlash() and not explode(). An empty row returns time unchanged.
    for (MBubble* bubble : getFlashExplodeBubbles(beginBlast(time), 0))
        end = std::max(end, bubble->explodeFlash(bubble->getTempExplodeTime() + time));
    return end;
}

void MFlashBubble::explodeEffect() {
    leaveTrails(playEffect(kKind.look.burst));
}

void MFlashBubble::dropExplodeEffect() {
    leaveTrails(playEffectOnScreen(kKind.look.burst));
}

void MFlashBubble::dropFlashBubble() {
    setVisible(true);
    playEnterAnim();
    toBox2dBubbleCallback();
}
