#pragma once

#include "engine/base/Geometry.h"

#include <optional>
#include <vector>

struct AimSegment {
    engine::Vec2 start;
    engine::Vec2 end;
};

/// The way of one shot and what it meets.
struct AimPath {
    /// The launch point, every corner, and the point where the shot comes to rest.
    std::vector<engine::Vec2> points;
    /// From the rest point to where the shot was heading; none when it came back to the launch line.
    std::optional<AimSegment> lastSegment;
    /// The cell of the bubble that stops the shot.
    std::optional<engine::Vec2> struckCell;
    /// The cells of the air bubbles passed and of the wall bubbles that bend the path, in the order met.
    std::vector<engine::Vec2> airCells;
    std::vector<engine::Vec2> wallCells;
    /// Degrees between the last segment aimed and the line from its start to the board's pivot.
    float swing = 0;

    bool empty() const { return points.empty(); }
};
