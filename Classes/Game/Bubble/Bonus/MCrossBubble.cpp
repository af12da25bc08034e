/*
 * Adds the bubble's shots to the step count as it bursts, and sends them flying to the counter.
 */
#include "Classes/Game/Bubble/Bonus/MCrossBubble.h"

#include "Classes/Game/Bubble/Hazard/StepFlight.h"
#include "Classes/Game/Model/GameModelController.h"

namespace {

constexpr BubbleKind kKind{.burstTime = 1};

} // namespace

bool MCrossBubble::init(int id, int shots) {
    _shots = shots;
    return initWithKind(id, kKind);
}

float MCrossBubble::forceExplode(float time) {
    // Shared by all crosses, so several bursts add up.
    CrossAllNum += _shots;
    GameModelController* game = GameModelController::getInstance();
    // The model is updated at once, without waiting for the flight.
    game->setStepNum(game->getStepNum() + _shots);
    flyStepsToCounter(this, time, _shots);
    return MBubble::forceExplode(time);
}
