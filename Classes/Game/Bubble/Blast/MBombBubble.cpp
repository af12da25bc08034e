/*
 * Runs a bomb's blast: a search round the cell gives each bubble a delay by its distance, and
 * forceExplode() adds the moment of the blast when it sets them off. It then updates the
 * elimination statistics and starts the snow and toxin follow-ups.
 */
#include "Classes/Game/Bubble/Blast/MBombBubble.h"

#include "Classes/Game/Bubble/Blast/BlastArea.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Tool/Sound.h"

using namespace engine;

namespace {

constexpr PowerKind kKind{
    .look = {.item = "BombBubble2Item", .idle = "normal", .burst = {"NormalEffect111"}, .burstTime = 1},
    .trigger = PowerKind::Trigger::StayingShot,
    .shotDelay = 0.1f,
    .triggerDelay = 0.1f,
    .scoresAsItem = true,
};

} // namespace

bool MBombBubble::init() {
    return initWithPower(BubbleId::Bomb, kKind);
}

BubbleList MBombBubble::getBombExplodeBubbles(Vec2 cell, float base) {
    return blast::timed(blast::findNeighbors(cell), animBombTimeList, base);
}

float MBombBubble::forceExplode(float time) {
    const BubbleList hit = getBombExplodeBubbles(beginBlast(time), 0);
    // The delays are relative to the blast, so with time 2 a neighbour goes off at about 2.17.
    const float end = blast::setOff(hit, time);
    GameModelController* game = GameModelController::getInstance();
    // Adds two for each bubble taken: seven hits add 14.
    game->setEliminateNumStatistics(game->getEliminateNumStatistics() + 2.0f * hit.size());
    removeRelatedBubbleSnow();
    playToxinBubbleAnim();
    return end;
}

void MBombBubble::explodeEffect() {
    Sound::Shared()->playSoundEffect("_ba_bomb.mp3", 100);
    MBubble::explodeEffect();
    shakeScreen();
}
