#pragma once

namespace engine {

/// The curves that shape progress, numbered as in scene files.
enum class Easing {
    Linear = 1,
    RateIn,
    RateOut,
    RateInOut,
    ElasticIn,
    ElasticOut,
    ElasticInOut,
    BounceIn,
    BounceOut,
    BounceInOut,
    BackIn,
    BackOut,
    BackInOut,
    SineIn,
    SineOut,
    SineInOut,
    ExponentialIn,
    ExponentialOut,
    ExponentialInOut,
    CircleIn,
    CircleOut,
    CircleInOut,
    QuadraticIn,
    QuadraticOut,
    QuadraticInOut,
    CubicIn,
    CubicOut,
    CubicInOut,
    QuarticIn,
    QuarticOut,
    QuarticInOut,
    QuinticIn,
    QuinticOut,
    QuinticInOut,
};

/// Exactly 0 at 0 and 1 at 1. The option is the rate of the rate curves and the period of the elastic ones.
float eased(Easing easing, float t, float option = 0);

} // namespace engine
