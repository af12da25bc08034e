#pragma once

namespace engine::tween {

/// The real cube root.
float crt(float value);
float max(float a, float b);

/// The parameter at which the timing curve with the inner control points p1 and p2 reaches `x`, in closed form. Not a
/// number where the curve's x is no true cubic.
float cardano(float p1x, float p2x, float x);

/// The eased progress at time `x` on the cubic timing curve from (0, 0) over p1 and p2 to (1, 1).
float bezierByTime(float p1x, float p1y, float p2x, float p2y, float x);

} // namespace engine::tween
