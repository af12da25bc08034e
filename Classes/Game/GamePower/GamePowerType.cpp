/*
 * Pairs item types with the bubbles they load, using one table that is searched in either
 * direction.
 */
#include "Classes/Game/GamePower/GamePowerType.h"

#include "Classes/Game/Bubble/BubbleId.h"

namespace power {
namespace {

struct ArmedItem {
    int type;
    int bubbleId;
};

// Both lookups stop at the first match, so a type or bubble id must not appear twice: a later row
// with the same key would never be found. What has no row, such as `kSwap`, gives
// `BubbleId::None`, and a bubble id without one gives `kNone`.
constexpr std::array<ArmedItem, 7> kArmedItems = {{{kRainbow, BubbleId::Rainbow},
                                                   {kBomb, BubbleId::Bomb},
                                                   {kQuake, BubbleId::Earthquake},
                                                   {kFire, BubbleId::Fire},
                                                   {kDragon, BubbleId::JokerDragon},
                                                   {kThreeBombs, BubbleId::Bomb2},
                                                   {kSnake, BubbleId::Snake}}};

} // namespace

int bubbleIdOf(int type) {
    const auto item = std::ranges::find(kArmedItems, type, &ArmedItem::type);
    return item == kArmedItems.end() ? BubbleId::None : item->bubbleId;
}

int typeOfBubble(int bubbleId) {
    const auto item = std::ranges::find(kArmedItems, bubbleId, &ArmedItem::bubbleId);
    return item == kArmedItems.end() ? kNone : item->type;
}

} // namespace power
