#pragma once

namespace engine {

/// The curves that shape progress, numbered as in scene files.
enum class Easing {
    linear = 1,
    rateIn,
    rateOut,
    rateInOut,
    elasticIn,
    elasticOut,
    elasticInOut,
    bounceIn,
    bounceOut,
    bounceInOut,
    backIn,
    backOut,
    backInOut,
    sineIn,
    sineOut,
    sineInOut,
    exponentialIn,
    exponentialOut,
    exponentialInOut,
    circleIn,
    circleOut,
    circleInOut,
    quadraticIn,
    quadraticOut,
    quadraticInOut,
    cubicIn,
    cubicOut,
    cubicInOut,
    quarticIn,
    quarticOut,
    quarticInOut,
    quinticIn,
    quinticOut,
    quinticInOut,
};

/// Exactly 0 at 0 and 1 at 1. The option is the rate of the rate curves and the period of the elastic ones.
float eased(Easing easing, float t, float option = 0);

} // namespace engine
