/*
 * Ages, extends and redraws the streak on each update; once finishing, it only fades until no
 * point is left.
 */
#include "Classes/Effects/CustomMotionStreak.h"

void CustomMotionStreak::reset() {
    MotionStreak::reset();
    _finishing = false;
}

void CustomMotionStreak::update(float dt) {
    if (isIdle())
        return;
    agePoints(dt);
    if (!_finishing)
        appendHead();
    rebuildRibbon();
    if (getPointCount() == 0)
        becomeIdle();
}
