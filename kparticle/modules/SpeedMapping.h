#pragma once

#include "kparticle/math/Vectors.h"

namespace KKP {

inline constexpr float kNarrowestSpeedRange = 0.001f;

/// The scale and offset that take the range's x to 0 and its y to 1.
inline Vec2 CalculateInverseLerpOffsetScale(Vec2 range) {
    const float width = range.y - range.x;
    const float scale = 1 / (std::abs(width) < kNarrowestSpeedRange ? kNarrowestSpeedRange : width);
    return {scale, -range.x * scale};
}

/// Where a velocity lies in the range of a by-speed module, from 0 to 1, whatever the scale of the system.
class SpeedMapping {
public:
    SpeedMapping(Vec2 range, Vec3 globalScale)
        : _scaleAndOffset(CalculateInverseLerpOffsetScale(range)), _globalScale(globalScale) {}

    float operator()(Vec3 velocity) const {
        return within(unscaled(velocity, _globalScale).length() * _scaleAndOffset.x + _scaleAndOffset.y, 0, 1);
    }

private:
    Vec2 _scaleAndOffset;
    Vec3 _globalScale;
};

} // namespace KKP
