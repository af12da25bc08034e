/*
 * A new id does not change the ice itself: a plain bubble takes over its cell and the thaw is
 * played.
 */
#include "Classes/Game/Bubble/Transform/MIceBubble.h"

namespace {

constexpr BubbleKind kKind{
    .item = "BuddyItem2", .idle = "ball_103", .burst = MIceBubble::kThaw, .burstTime = 16.0f / 30};

} // namespace

bool MIceBubble::init() {
    return initWithKind(BubbleId::Ice, kKind);
}

void MIceBubble::setID(int id) {
    replaceOnGrid(MBubble::create(id));
    explodeEffect();
}
