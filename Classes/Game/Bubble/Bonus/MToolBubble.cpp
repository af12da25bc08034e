/*
 * Stores the item id and range for its getters; the rest comes from the kind.
 */
#include "Classes/Game/Bubble/Bonus/MToolBubble.h"

namespace {

constexpr BubbleKind kKind{.burst = {"NormalEffect118"}, .burstTime = 1};

} // namespace

bool MToolBubble::init(int itemId, int range) {
    _itemId = itemId;
    _range = range;
    return initWithKind(BubbleId::Tool, kKind);
}
