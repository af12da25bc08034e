/*
 * Stores the safe area before sizing and placing the layer, because the overridden setters ignore
 * their arguments and read it.
 */
#include "nimbrel/nodes/KivSafeAreaLayer.h"

#include "engine/scene/Director.h"

using namespace engine;

bool KivSafeAreaLayer::init() {
    updateSafeArea(Director::getInstance()->getSafeAreaRect());
    return true;
}

void KivSafeAreaLayer::updateSafeArea(const Rect& area) {
    _safeArea = area;
    setContentSize(area.size);
    setPosition(area.origin);
}
