/*
 * A frozen buddy that is replaced by a new coloured bubble when given an id, or releases a buddy
 * of random colour when it is freed while still frozen.
 */
#include "Classes/Game/Bubble/Buddy/MIceBuddy.h"

#include "Classes/Game/Bubble/Transform/MIceBubble.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/BuddyLayer.h"
#include "engine/base/Random.h"

namespace {

constexpr BubbleKind kKind{.item = "ball_115Item", .idle = BubbleKind::kAnyNormal, .burst = MIceBubble::kThaw};

} // namespace

bool MIceBuddy::init() {
    return initWithKind(BubbleId::IceBuddy, kKind);
}

// This bubble's own id does not change. The thaw effect is that of this kind, not of the bubble
// that takes its place.
void MIceBuddy::setID(int id) {
    replaceOnGrid(MBuddyBubble::create(id));
    explodeEffect();
}

void MIceBuddy::buddyDrop(float time) {
    const int color = engine::Random::effects().below(BubbleId::kPlayColorCount);
    if (BuddyLayer* buddies = stage::buddyLayer())
        buddies->addNormalBuddy(getWorldPosition(), time, 1, BubbleId::Buddy + color);
}
