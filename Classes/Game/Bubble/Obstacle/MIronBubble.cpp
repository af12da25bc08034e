/*
 * Sets up an iron bubble that joins nothing and has a burst time of half a second.
 */
#include "Classes/Game/Bubble/Obstacle/MIronBubble.h"

namespace {

constexpr BubbleKind kKind{
    .joins = Joins::Never, .burst = {"NormalEffect102", "open", "_zshitou.mp3", 40}, .burstTime = 0.5f};

} // namespace

bool MIronBubble::init() {
    return initWithKind(BubbleId::Iron, kKind);
}
