#pragma once

#include "engine/base/Geometry.h"

#include <cmath>

/// The four lines between which a shot travels, each on a whole number: the side walls, the launch line and the
/// middle of the ceiling row.
struct AimBounds {
    float left = 0;
    float right = 0;
    float bottom = 0;
    float top = 0;

    /// The bounds of the level being played, under the board's present scroll.
    static AimBounds current();

    bool isOnSideWall(const engine::Vec2& point) const {
        return std::trunc(point.x) == left || std::trunc(point.x) == right;
    }
    bool isOnAnyLine(const engine::Vec2& point) const {
        return isOnSideWall(point) || std::trunc(point.y) == top || std::trunc(point.y) == bottom;
    }
    /// A corner of a path that lies on none of the lines can only be a wall bubble's doing.
    bool isWallBubblePoint(const engine::Vec2& point) const { return !isOnAnyLine(point); }
};
