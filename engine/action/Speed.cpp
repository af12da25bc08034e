/*
 * Scales the time handed to an inner action, which is started after the wrapper and stopped before
 * it.
 */
#include "engine/action/Speed.h"

#include "engine/action/Actions.h"

namespace engine {

Action* Speed::clone() const {
    return act::speed(_inner->clone(), _speed);
}

void Speed::startWithTarget(Node* target) {
    Action::startWithTarget(target);
    _inner->startWithTarget(target);
}

void Speed::stop() {
    _inner->stop();
    Action::stop();
}

} // namespace engine
