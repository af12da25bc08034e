#include "nimbrel/nodes/BlockTouchLayer.h"

#include "engine/input/EventListener.h"

using namespace engine;

bool BlockTouchLayer::init() {
    _barrier = TouchListener::createBlocker();
    _barrier->onBegan = [this](Touch*) { return isVisible() && hasVisibleParents(); };
    return Layer::init();
}

void BlockTouchLayer::onEnter() {
    Layer::onEnter();
    _registTouch();
}

// At every entry: a clean-up drops the listener, and the layer may come back after one.
void BlockTouchLayer::_registTouch() {
    if (!_barrier->isRegistered())
        addListener(_barrier);
}
