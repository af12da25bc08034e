#pragma once

#include "engine/base/Geometry.h"

struct AimBounds;

/// Bends a shot that meets the wall bubble `id` at `start`. `side` is the direction from the wall's cell to the cell
/// that the shot comes from. Replaces the segment's `end` and `slope` and answers true; an id that is no wall's, or a
/// side that is no direction, changes nothing.
bool reflectOffWall(int id, int side, const AimBounds& bounds, const engine::Vec2& start, engine::Vec2& end,
                    float& slope);
