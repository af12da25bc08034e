/*
 * Picks one of two kinds at creation: they share the item but differ in idle timeline and burst,
 * and story mode takes `kKindWithoutLives`.
 */
#include "Classes/Game/Bubble/Buddy/MFlyBuddy.h"

#include "Classes/Game/ScreenKit.h"

namespace {

constexpr BubbleKind kKind{
    .item = "BuddyItem", .idle = "ball_128", .joins = Joins::Never, .burst = {"NormalEffect131", "131"}};
constexpr BubbleKind kKindWithoutLives{
    .item = "BuddyItem", .idle = "ball_128_1", .joins = Joins::Never, .burst = {"NormalEffect128", "128"}};

} // namespace

bool MFlyBuddy::init(int id) {
    return initWithKind(id, screen::isStoryMode() ? kKindWithoutLives : kKind);
}
