#include "Classes/Game/Bubble/Hazard/MTimePoisonBubble.h"

#include "Classes/Game/Bubble/Hazard/MToxinBubble.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/Stage.h"

namespace {

constexpr BubbleKind Kind{
    .item = "TimePoisonItem", .idle = "33", .joins = Joins::Never, .burst = {"NormalEffect210", "210"}};
constexpr int Cost = 3;

} // namespace

bool MTimePoisonBubble::init() {
    return initWithKind(BubbleId::TimePoison, Kind);
}

void MTimePoisonBubble::takeTurn(TurnPhase phase) {
    if (phase == TurnPhase::ShotStart)
        countTimeLogic();
    else if (phase == TurnPhase::CountDown && _armed)
        countTimeLogicRun();
}

void MTimePoisonBubble::countTimeLogicRun() {
    showCount();
    if (--_turnsLeft > 0)
        return;
    _turnsLeft = Period;
    MToxinBubble::takeSteps(Cost);
    AnimationController::getInstance()->playAnimationTimePosion(getScreenPosition(), stage::stepLabelPosition());
}

void MTimePoisonBubble::playEnterAnim() {
    MBubble::playEnterAnim();
    if (_turnsLeft < Period)
        setNum(_turnsLeft + 1);
}

void MTimePoisonBubble::setNum(int turns) {
    if (!BubbleId::isBetween(turns, 1, Period))
        return;
    _turnsLeft = turns;
    showCount();
}
