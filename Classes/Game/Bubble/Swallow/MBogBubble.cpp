/*
 * Takes in shots that land on the bog and wears it down until it bursts. A strike hides the real
 * shot at once and leaves a likeness of it to sink into the mouth. The last gulp marks the bog as
 * exploding and starts a timer, whose end brings the real burst.
 */
#include "Classes/Game/Bubble/Swallow/MBogBubble.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "engine/base/Strings.h"

using namespace engine;

namespace {

constexpr BubbleKind kKind{.item = "ball_129Item",
                           .idle = "1",
                           .joins = Joins::Never,
                           .burst = {"NormalEffect129"},
                           .burstTime = 28.0f / 30,
                           .vanish = Vanish::Hide};
constexpr Vec2 kMouthOffset{0, -5};
constexpr float kTurnDelay = 0.1f;

} // namespace

bool MBogBubble::init() {
    return initWithKind(BubbleId::Bog, kKind);
}

float MBogBubble::onStriked(MBubble* shot) {
    // A result of 0 means that the shot was not swallowed: it is of a kind the bog refuses, or is
    // bursting already.
    if (!isSwallow(shot->getID()) || shot->isExplode() || shot->isWaitExplode())
        return 0;
    shot->shrink(0, shot->getPosition());
    playAnim(shot->getPosition(), shot->getID());
    return kTurnDelay;
}

bool MBogBubble::isSwallow(int shotId) const {
    using namespace BubbleId;
    return !isAnyOf(shotId, Fire, Rainbow, Bomb, Earthquake, Snake, Fire2, Flash2, Bomb2);
}

void MBogBubble::playAnim(Vec2 shotPosition, int shotId) {
    // The life is taken before the name is built: the first gulp lowers it from 3 to 2 and plays
    // "1_1", the last lowers it to 0 and plays "3_1".
    const std::string gulp = format("%d_1", kAppetite - --_life);
    playItemAnim(gulp);
    AnimationController::getInstance()->playAnimationBog2(shotPosition, getPosition() + kMouthOffset, kSwallowTime,
                                                          shotId);
    if (_life > 0)
        return;
    // What hangs from the bog falls in this turn, and nothing else may set it off meanwhile.
    setIsValid(false);
    setExploding(true);
    setExplodeDelayTime(getItemAnimTime(gulp));
    after(getItemAnimTime(gulp), [this] { changeState(); });
}

void MBogBubble::playDeadAnim() {
    // Shows the resting picture of the next stage: from 3 lives it goes to "2", then to "3", and
    // at 0 it bursts.
    if (--_life > 0)
        playItemAnim(std::to_string(kAppetite + 1 - _life));
    else
        explode(0);
}

void MBogBubble::changeState() {
    // Takes back the mark that playAnim set for the length of the last gulp, before the real burst
    // begins.
    setExploding(false);
    explode(0);
    // Its cell may be the last that the level asks for.
    MBubbleMng::getInstance()->validateDelay();
}
