/*
 * Bursts like a plain bubble, then moves the camera. The camera starts with the call itself and
 * does not wait for `time`.
 */
#include "Classes/Game/Bubble/Bonus/MMagnifier.h"

#include "Classes/Game/Controller/GameCenterController.h"

namespace {

constexpr BubbleKind kKind{.joins = Joins::Never, .burst = {"NormalEffect131", "131"}};

} // namespace

bool MMagnifier::init() {
    return initWithKind(BubbleId::Magnifier, kKind);
}

float MMagnifier::forceExplode(float time) {
    MBubble::forceExplode(time);
    moveCamera();
    return time;
}

void MMagnifier::moveCamera() {
    GameCenterController::getInstance()->moveCameraUpDown();
}
