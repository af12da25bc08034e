/*
 * Sets up a stone bubble that joins nothing and has a burst time of 0.6.
 */
#include "Classes/Game/Bubble/Obstacle/MStoneBubble.h"

namespace {

constexpr BubbleKind kKind{.joins = Joins::Never, .burst = {"NormalEffect105", "105"}, .burstTime = 0.6f};

} // namespace

bool MStoneBubble::init() {
    return initWithKind(BubbleId::Stone, kKind);
}
