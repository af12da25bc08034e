#include "Classes/Game/Bubble/Transform/MIceToxinBubble.h"

#include "Classes/Game/Bubble/Hazard/MToxinBubble.h"
#include "Classes/Game/Bubble/Transform/MIceBubble.h"

namespace {

constexpr BubbleKind Kind{.item = "BuddyItem2", .idle = "ball_130", .burst = MIceBubble::Thaw, .burstTime = 35.0f / 30};
constexpr int LocalZ = 100;

} // namespace

bool MIceToxinBubble::init() {
    setLocalZOrder(LocalZ);
    return initWithKind(BubbleId::IceToxin, Kind);
}

void MIceToxinBubble::changeState(int id) {
    explodeEffect();
    replaceOnGrid(MToxinBubble::create(id, 3));
}
