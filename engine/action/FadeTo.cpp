/*
 * Moves a node's opacity in a straight line from its value at the start to a target: halfway from
 * 200 to 100 it is 150.
 */
#include "engine/action/FadeTo.h"

#include "engine/scene/Node.h"

namespace engine {

void FadeTo::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    if (target)
        _fromOpacity = target->getOpacity();
}

void FadeTo::update(float t) {
    if (_target)
        _target->setOpacity(opacityAt(t));
}

uint8_t FadeTo::opacityAt(float t) const {
    return toByte(_fromOpacity + (_toOpacity - _fromOpacity) * t);
}

} // namespace engine
