/*
 * Computes the in-between states of frame indices and polygon outlines from fixed start and end
 * values. Each update depends on t alone, so ticks may be skipped without changing the result.
 */
#include "nimbrel/timeline/IntervalActions.h"

#include "engine/base/Value.h"
#include "nimbrel/nodes/DrulmFrameActionSprite.h"
#include "nimbrel/timeline/TrackTargets.h"

using namespace engine;

namespace nimbrel {

void KIVFrameIndexTo::update(float t) {
    // From 0 to 4, t = 0.6 gives 2.4 and so frame 2.
    if (auto* sprite = dynamic_cast<DrulmFrameActionSprite*>(_target))
        sprite->setFrameIndex(Value(interpolate(static_cast<float>(_from), static_cast<float>(_to), t)).asInt());
}

void KIVPolygonVertsAction::update(float t) {
    auto* polygon = dynamic_cast<PolygonTarget*>(_target);
    if (!polygon)
        return;
    // Starts from a copy of the first outline, so that errors do not add up over ticks. Its size
    // decides the result: surplus points in the end outline are ignored.
    std::vector<Vec2> points = _from;
    for (std::size_t i = 0; i < std::min(points.size(), _to.size()); ++i)
        points[i] = interpolate(points[i], _to[i], t);
    polygon->setPolygonVerts(points, false, false);
}

} // namespace nimbrel
