/*
 * Supplies only the kind: the burst names a file, so the inherited `explodeEffect` plays it, and
 * `burstTime` sets half a second.
 */
#include "Classes/Game/Bubble/Buddy/MIronBuddy.h"

namespace {

constexpr BubbleKind kKind{.item = "BuddyItem",
                           .idle = "ball_113",
                           .joins = Joins::Never,
                           .burst = {"NormalEffect102", "open", "_zshitou.mp3", 40},
                           .burstTime = 0.5f};

} // namespace

bool MIronBuddy::init() {
    return initWithKind(BubbleId::IronBuddy, kKind);
}
