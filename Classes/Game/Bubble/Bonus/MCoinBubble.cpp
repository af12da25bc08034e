/*
 * Describes a coin that joins no chain and shows no burst on landing.
 */
#include "Classes/Game/Bubble/Bonus/MCoinBubble.h"

namespace {

constexpr BubbleKind kKind{.joins = Joins::Never, .burst = {"AirCoinEffect"}, .burstsOnLanding = false};

} // namespace

bool MCoinBubble::init() {
    return initWithKind(BubbleId::Coin, kKind);
}
