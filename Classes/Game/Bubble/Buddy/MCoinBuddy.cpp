/*
 * Sets up a buddy whose kind names no burst effect, and fades only the seated character under the
 * aim, not the item around it.
 */
#include "Classes/Game/Bubble/Buddy/MCoinBuddy.h"

#include "Classes/Game/Bubble/Buddy/BuddyBubbleItem.h"

namespace {

constexpr BubbleKind kKind{.item = "BuddyItem", .idle = "ball_136", .joins = Joins::Never};

} // namespace

bool MCoinBuddy::init() {
    return initWithKind(BubbleId::CoinBuddy, kKind);
}

void MCoinBuddy::setBuddyOpcity(float opacity) {
    if (BuddyBubbleItem* item = getBuddyItem())
        item->setBuddyOpacity(opacity);
}
