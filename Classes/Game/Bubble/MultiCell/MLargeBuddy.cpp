/*
 * Sets up a buddy of three or seven cells. The shape selects the id and the look together, and any
 * shape but Three gets the seven-cell pair.
 */
#include "Classes/Game/Bubble/MultiCell/MLargeBuddy.h"

namespace {

constexpr BubbleKind kSmall{
    .item = "BuddyItem", .idle = "ball_207", .joins = Joins::Never, .burst = {"NormalEffect207", "207"}};
constexpr BubbleKind kLarge{
    .item = "BuddyItem", .idle = "ball_206", .joins = Joins::Never, .burst = {"NormalEffect206", "206"}};

} // namespace

bool MLargeBuddy::init(CellShape shape, int index) {
    return shape == CellShape::Three ? initWithShape(BubbleId::Big3Buddy, kSmall, shape, index)
                                     : initWithShape(BubbleId::Big7Buddy, kLarge, shape, index);
}
