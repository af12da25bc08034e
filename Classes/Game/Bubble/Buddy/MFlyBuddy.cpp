#include "Classes/Game/Bubble/Buddy/MFlyBuddy.h"

#include "Classes/VqPlantformController.h"

namespace {

constexpr BubbleKind kKind{
    .item = "BuddyItem", .idle = "ball_128", .joins = Joins::Never, .burst = {"NormalEffect131", "131"}};
constexpr BubbleKind kKindWithoutLives{
    .item = "BuddyItem", .idle = "ball_128_1", .joins = Joins::Never, .burst = {"NormalEffect128", "128"}};

} // namespace

bool MFlyBuddy::init(int id) {
    const int heartType = VqPlantformController::getInstance()->getHertPowerType();
    return initWithKind(id, heartType == VqPlantformController::kHertPowerUnlimited ? kKindWithoutLives : kKind);
}
