/*
 * Sets up ice that gives its cell to a poison bubble, with the same breaking effect as MIceBubble
 * but a burst time of 35/30 instead of 16/30 of a second.
 */
#include "Classes/Game/Bubble/Transform/MIceToxinBubble.h"

#include "Classes/Game/Bubble/Hazard/MToxinBubble.h"
#include "Classes/Game/Bubble/Transform/MIceBubble.h"

namespace {

constexpr BubbleKind kKind{
    .item = "BuddyItem2", .idle = "ball_130", .burst = MIceBubble::kThaw, .burstTime = 35.0f / 30};
constexpr int kLocalZ = 100;

} // namespace

bool MIceToxinBubble::init() {
    setLocalZOrder(kLocalZ);
    return initWithKind(BubbleId::IceToxin, kKind);
}

void MIceToxinBubble::changeState(int id) {
    explodeEffect();
    replaceOnGrid(MToxinBubble::create(id, 3));
}
