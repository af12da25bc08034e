/*
 * Starts and stops the inner action together with the ease that drives it.
 */
#include "engine/action/EaseAction.h"

namespace engine {

void EaseAction::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    _inner->startWithTarget(target);
}

void EaseAction::stop() {
    _inner->stop();
    IntervalAction::stop();
}

} // namespace engine
