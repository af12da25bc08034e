#pragma once

#include "engine/base/Color.h"
#include "engine/base/Geometry.h"

#include <optional>

namespace engine {

class Value;

/// Each particle draws its own value from value ± variance.
template <typename T>
struct Varied {
    T value{};
    T variance{};
};

enum class EmitterMode { Gravity = 0, Radius = 1 };

/// How a particle system emits, in points, seconds and degrees. Changes count for the particles born after them.
struct EmitterConfig {
    /// As duration.
    static constexpr float kForever = -1;
    /// As end size or end radius.
    static constexpr float kSameAsStart = -1;

    /// From the dictionary of a particle file; none for an unknown emitter type.
    static std::optional<EmitterConfig> read(const Value& description);
    /// The emission rate that keeps so many particles alive.
    float rateToSustain(int particles) const;

    EmitterMode mode = EmitterMode::Gravity;
    float duration = 0;
    /// Particles a second.
    float emissionRate = 0;
    Vec2 sourcePosition;
    Vec2 posVar;
    Varied<float> life;
    Varied<float> angle;
    Varied<float> startSize;
    Varied<float> endSize;
    Varied<float> startSpin;
    Varied<float> endSpin;
    Varied<Color4F> startColor;
    Varied<Color4F> endColor;
    /// 1 or -1: the sign of all movement (in radius mode only of y).
    int yCoordFlipped = 1;

    // Gravity mode.
    Vec2 gravity;
    Varied<float> speed;
    Varied<float> tangentialAccel;
    Varied<float> radialAccel;
    bool rotationIsDir = false;

    // Radius mode.
    Varied<float> startRadius;
    Varied<float> endRadius;
    Varied<float> rotatePerSecond;
};

} // namespace engine
