/*
 * Schedules two looks for a change in the shots left: a flight from the bubble to the counter, and
 * one second later the counter's new number.
 */
#include "Classes/Game/Bubble/Hazard/StepFlight.h"

#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/Model/GameModelController.h"
#include "engine/base/Strings.h"

namespace {
constexpr float kFlightTime = 1;
}

void flyStepsToCounter(MBubble* bubble, float delay, int change, std::function<void()> arrived) {
    const std::string timeline = engine::format(change < 0 ? "fly_sub%d" : "fly_add%d", std::abs(change));
    // The start is read now, so the flight leaves from where the bubble stood at the call; a loss
    // of 3 flies as "fly_sub3".
    bubble->showLater(delay, [from = bubble->getScreenPosition(), timeline] {
        AnimationController::getInstance()->playAnimationStep(from, stage::stepLabelPosition(), kFlightTime, timeline);
    });
    bubble->showLater(delay + kFlightTime, [arrived = std::move(arrived)] {
        GameModelController::getInstance()->updateStepNum();
        if (arrived)
            arrived();
    });
}
