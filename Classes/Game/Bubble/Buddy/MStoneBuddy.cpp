/*
 * Supplies only the kind, whose burst the inherited `explodeEffect` plays and whose `burstTime` is
 * 0.6 seconds.
 */
#include "Classes/Game/Bubble/Buddy/MStoneBuddy.h"

namespace {

constexpr BubbleKind kKind{.item = "BuddyItem",
                           .idle = "ball_114",
                           .joins = Joins::Never,
                           .burst = {"NormalEffect105", "105"},
                           .burstTime = 0.6f};

} // namespace

bool MStoneBuddy::init() {
    return initWithKind(BubbleId::StoneBuddy, kKind);
}
