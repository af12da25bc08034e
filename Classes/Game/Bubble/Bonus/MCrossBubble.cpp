#include "Classes/Game/Bubble/Bonus/MCrossBubble.h"

#include "Classes/Game/Bubble/Hazard/StepFlight.h"
#include "Classes/Game/Controller/GameModelController.h"

namespace {

constexpr BubbleKind Kind{.burstTime = 1};

} // namespace

bool MCrossBubble::init(int id, int shots) {
    _shots = shots;
    return initWithKind(id, Kind);
}

float MCrossBubble::forceExplode(float time) {
    CrossAllNum += _shots;
    GameModelController* game = GameModelController::getInstance();
    game->setStepNum(game->getStepNum() + _shots);
    flyStepsToCounter(this, time, _shots);
    return MBubble::forceExplode(time);
}
