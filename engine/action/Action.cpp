/*
 * Keeps time for the two basic kinds of action: a start resets the state, each step hands progress
 * to `update`, and `isDone` then tells the caller to stop.
 */
#include "engine/action/Action.h"

#include "engine/base/Strings.h"

namespace engine {

std::string Action::description() const {
    return format("action of %g s, tag %d", _duration, _tag);
}

void InstantAction::startWithTarget(Node* target) {
    Action::startWithTarget(target);
    _done = false;
}

void InstantAction::step(float) {
    _done = true;
    update(1);
}

bool IntervalAction::initWithDuration(float duration) {
    _duration = duration > 0 ? duration : 0;
    return true;
}

bool IntervalAction::isDone() const {
    return !_firstStep && hasReached(_elapsed, _duration);
}

void IntervalAction::startWithTarget(Node* target) {
    Action::startWithTarget(target);
    _elapsed = 0;
    _firstStep = true;
}

void IntervalAction::step(float dt) {
    // The first step drops its dt, so progress begins at 0.
    if (!std::exchange(_firstStep, false))
        _elapsed += dt;
    // A zero duration counts as reached at once, which keeps it out of the division.
    update(hasReached(_elapsed, _duration) ? 1 : static_cast<float>(_elapsed / _duration));
}

} // namespace engine
