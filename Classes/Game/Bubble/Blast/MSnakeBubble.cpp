/*
 * Burns up a column, either as the shot itself or when a shot that landed beside it is still there
 * after judging. `forceExplode` takes the bubble off the board before it searches from the freed
 * cell.
 */
#include "Classes/Game/Bubble/Blast/MSnakeBubble.h"

#include "Classes/Game/Bubble/Blast/BlastArea.h"

using namespace engine;

namespace {

// `burstTime` equals the last entry of `animSnakeTimeList`, 50 / 30, so the score comes as the
// fire reaches its end.
constexpr PowerKind kKind{
    .look = {.item = "SnakeBubbleItem",
             .idle = "normal",
             .joins = Joins::Never,
             .burst = {"NormalEffect139"},
             .burstsOnLanding = false,
             .burstTime = 5.0f / 3,
             .preloadSounds = {"_jian.mp3"}},
    .trigger = PowerKind::Trigger::StayingShot,
    .shotDelay = 0.1f,
    .scoresAsItem = true,
};

} // namespace

bool MSnakeBubble::init() {
    return initWithPower(BubbleId::Snake, kKind);
}

BubbleList MSnakeBubble::getSnakeExplodeBubbles(Vec2 cell, float base) {
    return blast::timed(blast::findColumn(cell), animSnakeTimeList, base);
}

float MSnakeBubble::forceExplode(float time) {
    return blast::setOff(getSnakeExplodeBubbles(beginBlast(time), 0), time);
}
