#pragma once

#include "engine/base/Geometry.h"

#include <cmath>
#include <numbers>

namespace skeleton {

/// Where a bone lies in its parent, or a picture on its bone.
struct Placement {
    engine::Vec2 position;
    float rotation = 0; ///< Degrees, clockwise.
    engine::Vec2 scale{1, 1};
};

/// A placement resolved into the images of both axes and of the origin, so that placements can be chained.
struct Axes {
    engine::Vec2 x{1, 0};
    engine::Vec2 y{0, 1};
    engine::Vec2 origin;

    engine::Vec2 turn(engine::Vec2 v) const { return x * v.x + y * v.y; }
    engine::Vec2 apply(engine::Vec2 point) const { return origin + turn(point); }

    Axes placed(const Placement& inner) const {
        const float angle = inner.rotation * std::numbers::pi_v<float> / 180;
        const float cos = std::cos(angle);
        const float sin = std::sin(angle);
        return {turn({cos, -sin}) * inner.scale.x, turn({sin, cos}) * inner.scale.y, apply(inner.position)};
    }
};

} // namespace skeleton
