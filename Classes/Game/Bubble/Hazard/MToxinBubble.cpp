/*
 * Takes its cost from the shots left as soon as it goes off, while the flight to the counter and
 * the burst are seen only at the given time.
 */
#include "Classes/Game/Bubble/Hazard/MToxinBubble.h"

#include "Classes/Game/Bubble/Hazard/StepFlight.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/Model/GameModelController.h"

using namespace engine;

namespace {

constexpr BubbleKind kKind{.burstTime = 1};

} // namespace

bool MToxinBubble::init(int id, int cost) {
    _cost = cost;
    return initWithKind(id, kKind);
}

void MToxinBubble::takeSteps(int steps) {
    ToxinAllNum += steps;
    GameModelController* game = GameModelController::getInstance();
    game->setStepNum(game->getStepNum() - steps);
}

float MToxinBubble::forceExplode(float time) {
    // With the cure in use the bubble bursts by the base rule alone, at no cost and without the
    // flight.
    if (!GameModelController::getInstance()->isUsedPower(power::kCure)) {
        takeSteps(_cost);
        flyStepsToCounter(this, time, -_cost);
    }
    return MBubble::forceExplode(time);
}

void MToxinBubble::onItemUsed(int itemType) {
    MBubble::onItemUsed(itemType);
    if (itemType == power::kCure)
        setPowerState();
}
