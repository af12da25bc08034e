/*
 * Steps a point toward another without overshooting, and holds the one instance that keeps the
 * size given to makeInstance.
 */
#include "Classes/Game/GameUI/Shooter/MLineFunction.h"

#include "Classes/Game/Bubble/MMap.h"

using namespace engine;

void MLineFunction::makeInstance(int width, int height) {
    getInstance()->_width = width;
    getInstance()->_height = height;
}

MLineFunction* MLineFunction::getInstance() {
    static auto* instance = new MLineFunction;
    return instance;
}

Vec2 MLineFunction::goAStep(const Vec2& from, const Vec2& to) {
    const float distance = from.distance(to);
    // Equal points take the second branch, so there is no division by zero.
    return distance > MMap::GAME_BUBBLE_RADIUS ? from + (to - from) * (MMap::GAME_BUBBLE_RADIUS / distance) : to;
}
