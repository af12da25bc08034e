/*
 * Vector operations that need a root or trigonometry.
 */
#include "engine/base/Geometry.h"

namespace engine {

Vec2 Vec2::normalized() const {
    const float size = length();
    return size > 0 ? *this / size : Vec2();
}

Vec2 Vec2::rotated(float radians) const {
    const float cosine = std::cos(radians);
    const float sine = std::sin(radians);
    // Turning (1, 0) by pi / 2 gives (0, 1), up to rounding.
    return {x * cosine - y * sine, x * sine + y * cosine};
}

} // namespace engine
