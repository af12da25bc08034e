/*
 * Sets up the gold bubble and ends it in two steps: the first setBubbleForNextId call sets the
 * flag and plays a timeline, a later one finds it set and explodes.
 */
#include "Classes/Game/Bubble/Obstacle/MGoldBubble.h"

namespace {

constexpr BubbleKind kKind{.item = "ball_132Item",
                           .idle = "normal",
                           .joins = Joins::Always,
                           .burst = {"NormalEffect132", "132"},
                           .vanish = Vanish::AtOnce};

} // namespace

bool MGoldBubble::init() {
    return initWithKind(BubbleId::Gold, kKind);
}

void MGoldBubble::setBubbleForNextId() {
    if (std::exchange(_cracked, true))
        explode(0);
    else
        playItemAnim("1");
}

void MGoldBubble::explodeEffect() {
    playEffectOnScreen(kKind.burst, true);
}
