/*
 * Sets up a bog that keeps no count of what it swallows, so that, unlike MBogBubble, it is not
 * used up by its own swallowing animation.
 */
#include "Classes/Game/Bubble/Swallow/MBogBubble2.h"

#include "Classes/Game/Bubble/Swallow/MBogBubble.h"
#include "Classes/Game/Controller/AnimationController.h"

using namespace engine;

namespace {

constexpr BubbleKind kKind{.item = "BogItem2",
                           .idle = "normal",
                           .joins = Joins::Never,
                           .burst = {"NormalEffect205"},
                           .burstTime = 0.7f,
                           .vanish = Vanish::Hide};

} // namespace

bool MBogBubble2::init() {
    return initWithKind(BubbleId::Bog2, kKind);
}

void MBogBubble2::playAnim(Vec2 shotPosition, int shotId) {
    playItemAnim("ball_205");
    // Both points are positions on the board, because the likeness of the shot moves in the
    // controller's board node.
    AnimationController::getInstance()->playAnimationBog2(shotPosition, getPosition(), MBogBubble::kSwallowTime,
                                                          shotId);
}
