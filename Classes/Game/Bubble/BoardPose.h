#pragma once

/// How the board stands on the screen.
struct BoardPose {
    /// The height of the ceiling.
    float scroll = 0;
    /// Degrees clockwise about the rotation point.
    float angle = 0;

    bool operator==(const BoardPose&) const = default;
};
