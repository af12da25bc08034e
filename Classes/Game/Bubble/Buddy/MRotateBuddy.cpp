/*
 * Sets up the seated buddy, then moves its item from the item layer to the battle layer.
 */
#include "Classes/Game/Bubble/Buddy/MRotateBuddy.h"

#include "Classes/Game/Bubble/Buddy/BuddyBubbleItem.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameLayer.h"

using namespace engine;

namespace {

constexpr BubbleKind kKind{.item = "ball_174Item", .idle = "174", .joins = Joins::Never};

} // namespace

bool MRotateBuddy::init() {
    if (!initWithKind(BubbleId::RotateBuddy, kKind))
        return false;
    // Outside the turning layers, the character stays upright.
    getItemNode()->removeFromParentAndCleanup(false);
    // The game layer must exist before this kind is created. Detaching without cleanup, just
    // above, keeps the item's running actions.
    stage::gameLayer()->getBattleLayer()->addChild(getItemNode(), 1);
    return true;
}

Node* MRotateBuddy::getBlock() const {
    return getBuddyItem() ? getBuddyItem()->getBlock() : nullptr;
}
