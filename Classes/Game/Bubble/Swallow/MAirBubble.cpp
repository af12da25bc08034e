/*
 * Sets up, under the Air id, a bubble that never joins a chain.
 */
#include "Classes/Game/Bubble/Swallow/MAirBubble.h"

namespace {

constexpr BubbleKind kKind{
    .item = "ball_131Item", .idle = BubbleKind::kAnyNormal, .joins = Joins::Never, .burst = {"NormalEffect131", "131"}};

} // namespace

bool MAirBubble::init() {
    return initWithKind(BubbleId::Air, kKind);
}
