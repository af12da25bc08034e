#include "Classes/Game/Bubble/Bonus/MMagnifier.h"

#include "Classes/Game/Controller/GameCenterController.h"

namespace {

constexpr BubbleKind Kind{.joins = Joins::Never, .burst = {"NormalEffect131", "131"}};

} // namespace

bool MMagnifier::init() {
    return initWithKind(BubbleId::Magnifier, Kind);
}

float MMagnifier::forceExplode(float time) {
    MBubble::forceExplode(time);
    GameCenterController::getInstance()->moveCameraUpDown();
    return time;
}
