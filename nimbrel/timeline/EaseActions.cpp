/*
 * Builds wrappers that bend the time of an inner action, and gives null when there is none to
 * wrap. The Bezier easing is copied and reversed through around(), which carries the control
 * values over to the new wrapper.
 */
#include "nimbrel/timeline/EaseActions.h"

using namespace engine;

namespace nimbrel {

KIVEaseInstant* KIVEaseInstant::create(Action* inner) {
    return inner ? autoreleased<KIVEaseInstant>(inner) : nullptr;
}

EaseBezierByTimeAction* EaseBezierByTimeAction::create(Action* inner) {
    return inner ? autoreleased<EaseBezierByTimeAction>(inner) : nullptr;
}

Action* EaseBezierByTimeAction::reverse() const {
    return around(getInnerAction()->reverse(), {_points[3], _points[2], _points[1], _points[0]});
}

Action* EaseBezierByTimeAction::around(Action* inner, const Points& points) {
    EaseBezierByTimeAction* eased = create(inner);
    // The inner action may be one without a reverse; then there is no wrapper to set points on,
    // and null goes back.
    if (eased)
        eased->_points = points;
    return eased;
}

} // namespace nimbrel
