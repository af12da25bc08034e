/*
 * Lets a listener take itself out of the dispatcher, and builds the blocker, whose onBegan claims
 * each touch it is offered.
 */
#include "engine/input/EventListener.h"

#include "engine/input/EventDispatcher.h"

namespace engine {

void EventListener::remove() {
    EventDispatcher::getInstance()->removeListener(this);
}

TouchListener* TouchListener::createBlocker() {
    TouchListener* listener = create();
    listener->onBegan = [](Touch*) { return true; };
    listener->swallowsTouches = true;
    listener->isBlocker = true;
    return listener;
}

} // namespace engine
