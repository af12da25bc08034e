/*
 * Carries out the stages of a combined blast by borrowing the area searches of the single power
 * bubbles. The plan is built twice from the same id: forceExplode() uses its cells and times to
 * collect and set off bubbles, and playStageEffects() uses its effect times to show the
 * animations. Both look up the stage's shape in one table.
 */
#include "Classes/Game/Bubble/Blast/MCombinedBubble.h"

#include "Classes/Game/Bubble/Blast/BlastArea.h"
#include "Classes/Game/Bubble/Blast/BlastPlan.h"
#include "Classes/Game/Bubble/Blast/MBombBubble2.h"
#include "Classes/Game/Bubble/Blast/MFireBubble2.h"
#include "Classes/Game/Bubble/Blast/MFlashBubble2.h"
#include "Classes/Game/Bubble/Blast/MSnakeBubble.h"
#include "Classes/Game/Bubble/MMap.h"
#include "Classes/Game/Controller/AnimationController.h"

using namespace engine;

namespace {

constexpr PowerKind kKind{.look = {.item = "PowerBubbleItem"}, .trigger = PowerKind::Trigger::Strike};

struct Shape {
    BubbleList (*collect)(Vec2 cell, float base);
    const char* effect;
};

/// In the order of `BlastStage::Shape`.
constexpr std::array<Shape, 4> kShapes{{
    {MFireBubble2::getFireExplodeBubbles, "Fire2Effect"},
    {MBombBubble2::getBombExplodeBubbles, "BombBubble2Item"},
    {MSnakeBubble::getSnakeExplodeBubbles, "SnakeEffect"},
    {MFlashBubble2::getFlashExplodeBubbles, "Flash2Effect"},
}};

// The enumerator is used as an unchecked index, so a new shape needs its own row in the table.
const Shape& shapeOf(const BlastStage& stage) {
    return kShapes[static_cast<size_t>(stage.shape)];
}

} // namespace

bool MCombinedBubble::init(int id) {
    return initWithPower(id, kKind);
}

float MCombinedBubble::forceExplode(float time) {
    // The marks stay between the stages: a bubble belongs to the first that reaches it.
    BubbleList hit;
    // The stage time becomes the base of each bubble's delay. For ThreeBombSnake the snake's base
    // is 0.8 s, and it gets only bubbles that the bomb at 0 left unmarked.
    for (const BlastStage& stage : planCombinedBlast(getID(), beginBlast(time)))
        std::ranges::copy(shapeOf(stage).collect(stage.cell, stage.time), std::back_inserter(hit));
    // The overture delays every hit alike; with no hits the answer is plain time, without it.
    const float end = hit.empty() ? time : blast::setOff(hit, time + getOvertureTime());
    playBlastSound();
    playToxinBubbleAnim();
    return end;
}

void MCombinedBubble::playStageEffects() {
    // When it goes off at once, its effects come before the blast and show nothing of the waves.
    const bool isBeforeBlast = isOnGrid();
    for (const BlastStage& stage : planCombinedBlast(getID(), gridLocation())) {
        if (isBeforeBlast && !stage.isCore)
            continue;
        // The stage is captured by value because the callback may run after this loop and its plan
        // are gone.
        showLater(stage.effectTime, [stage] {
            AnimationController::getInstance()->playBubbleAnimation(shapeOf(stage).effect, "open",
                                                                    MMap::Grid2Location(stage.cell));
        });
    }
}
