/*
 * Moves the target along straight legs between the stored points and, if asked, turns it towards
 * the point ahead. Each tick works from the progress alone, so nothing is carried over between
 * updates.
 */
#include "nimbrel/timeline/BezierEqualPointsAction.h"

using namespace engine;

namespace nimbrel {

void BezierEqualPointsAction::update(float t) {
    if (_points.empty())
        return;
    // An easing may overshoot; the path has no points there.
    const std::size_t last = _points.size() - 1;
    // Whole part is the leg, the rest is the way along it: with 5 points, t = 0.6 gives 2.4, so
    // 40% of the way from point 2 to point 3.
    const float along = t > 0 ? std::min(t, 1.0f) * static_cast<float>(last) : 0;
    const auto index = static_cast<std::size_t>(along);
    // At t = 1 the index is already the last one, so the next point is capped to it.
    const Vec2 next = _points[std::min(index + 1, last)];
    _target->setPosition(interpolate(_points[index], next, along - static_cast<float>(index)));
    if (_turn)
        turnTowards(next);
}

void BezierEqualPointsAction::turnTowards(Vec2 point) {
    const Node* parent = _target->getParent();
    if (!parent)
        return;
    const Vec2 heading = parent->convertToWorldSpace(point) - _target->getWorldPosition();
    // A node that stands on the point has no direction to face, so it keeps the rotation it had.
    if (heading == Vec2())
        return;
    const float current = _target->getRotation();
    _target->setRotation(current + std::fmod(-toDegrees(heading.angle()) - current + 180, 360.0f) - 180);
}

} // namespace nimbrel
