/*
 * Counts down the turns until poison takes shots from the player: the start of a shot arms or
 * disarms the bubble, and the countdown goes by that answer, so an unarmed turn leaves the count
 * standing.
 */
#include "Classes/Game/Bubble/Hazard/MTimePoisonBubble.h"

#include "Classes/Game/Bubble/Hazard/MToxinBubble.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Tool/Sound.h"

namespace {

constexpr BubbleKind kKind{
    .item = "TimePoisonItem", .idle = "33", .joins = Joins::Never, .burst = {"NormalEffect210", "210"}};
constexpr int kCost = 3;

} // namespace

bool MTimePoisonBubble::init() {
    return initWithKind(BubbleId::TimePoison, kKind);
}

void MTimePoisonBubble::takeTurn(TurnPhase phase) {
    if (phase == TurnPhase::ShotStart)
        countTimeLogic();
    else if (phase == TurnPhase::CountDown && _armed)
        countTimeLogicRun();
}

void MTimePoisonBubble::countTimeLogicRun() {
    // Shown before the decrement: with 3 turns left it plays "1", then "2" and "3", and that third
    // call takes the shots.
    showCount();
    if (--_turnsLeft > 0)
        return;
    _turnsLeft = kPeriod;
    animationStart();
}

void MTimePoisonBubble::animationStart() {
    MToxinBubble::takeSteps(kCost);
    AnimationController::getInstance()->playAnimationTimePosion(getScreenPosition(), stage::stepLabelPosition());
}

void MTimePoisonBubble::playEnterAnim() {
    MBubble::playEnterAnim();
    // A new bubble has the full 3 turns left, so the call made during init shows no count.
    if (_turnsLeft < kPeriod)
        setNum(_turnsLeft + 1);
}

void MTimePoisonBubble::setNum(int turns) {
    if (!BubbleId::isBetween(turns, 1, kPeriod))
        return;
    _turnsLeft = turns;
    showCount();
}

void MTimePoisonBubble::playAnimMusic() {
    Sound::Shared()->playSoundEffect("_fantan.mp3");
}
