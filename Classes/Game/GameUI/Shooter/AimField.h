#pragma once

#include "Classes/Game/GameUI/Shooter/AimBounds.h"

#include <functional>
#include <optional>

/// All that tracing a shot needs to know of a level, as plain values. Points are in the design's screen space.
struct AimField {
    struct Occupant {
        int id = 0;
        bool valid = true;
    };

    engine::Vec2 origin;
    AimBounds bounds;
    /// The board's vertical scroll offset.
    float scroll = 0;
    /// The screen point about which the board is turned, and by how many degrees clockwise.
    engine::Vec2 pivot;
    float angle = 0;
    /// On a turning board the ceiling cells, which are not valid, must not stop a shot.
    bool passesInvalid = false;
    /// What a cell (column, row) of the grid holds.
    std::function<std::optional<Occupant>(const engine::Vec2& cell)> occupantAt;

    /// The level being played. Pose and bounds are those of this moment; the cells are read when asked for.
    static AimField current();
};
