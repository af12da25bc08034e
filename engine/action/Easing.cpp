/*
 * Computes the easing curves from a few formulas. `eased` settles the ends and the special cases,
 * splits the enumerator into a family and a form, and derives the out and in-out forms from the
 * family's in form in `rising`.
 */
#include "engine/action/Easing.h"

#include <cmath>
#include <numbers>

namespace engine {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;

/// In the order of `Easing`, where each has an in, an out and an in-out form.
enum class Family { Rate, Elastic, Bounce, Back, Sine, Exponential, Circle, Quadratic, Cubic, Quartic, Quintic };
enum class Form { In, Out, InOut };

// Four parabolas that meet at height 1: at t = 1 / 2.75 the first gives 7.5625 / 7.5625 = 1. The
// later ones dip less and less, to 0.75, 0.9375 and 0.984375.
float bounceOut(float t) {
    const auto arc = [t](float middle, float floor) { return 7.5625f * (t - middle) * (t - middle) + floor; };
    if (t < 1 / 2.75f)
        return arc(0, 0);
    if (t < 2 / 2.75f)
        return arc(1.5f / 2.75f, 0.75f);
    if (t < 2.5f / 2.75f)
        return arc(2.25f / 2.75f, 0.9375f);
    return arc(2.625f / 2.75f, 0.984375f);
}

/// The in form; the others are its mirror image and its halves.
float rising(Family family, Form form, float t, float option) {
    switch (family) {
    case Family::Rate: return std::pow(t, option);
    case Family::Elastic: {
        // An option of 0 selects the default period, which is longer for the in-out form.
        const float period = option != 0 ? option : form == Form::InOut ? 0.45f : 0.3f;
        return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * kPi / period);
    }
    case Family::Bounce: return 1 - bounceOut(1 - t);
    case Family::Back: {
        const float overshoot = form == Form::InOut ? 1.70158f * 1.525f : 1.70158f;
        // Goes below 0 before it rises: the in form gives about -0.088 at t = 0.5.
        return t * t * ((overshoot + 1) * t - overshoot);
    }
    case Family::Sine: return 1 - std::cos(t * kPi / 2);
    case Family::Exponential: return std::exp2(10 * (t - 1));
    case Family::Circle: return 1 - std::sqrt(1 - t * t);
    case Family::Quadratic: return t * t;
    case Family::Cubic: return t * t * t;
    case Family::Quartic: return t * t * t * t;
    case Family::Quintic: return t * t * t * t * t;
    }
    return t;
}

} // namespace

float eased(Easing easing, float t, float option) {
    if (easing < Easing::RateIn || easing > Easing::QuinticInOut)
        return t;
    // Several formulas miss the ends; the exponential one would still give about 0.001 at 0.
    if (t <= 0 || t >= 1)
        return t <= 0 ? 0 : 1;
    // The inverse power, not the mirror image of the in form: rate 2 at t = 0.25 gives 0.5, where
    // mirroring would give 0.4375. A rate of 0 or less stays at 0 until the end.
    if (easing == Easing::RateOut)
        return option > 0 ? std::pow(t, 1 / option) : 0;

    // Relies on both enums keeping the same order, with three forms to a family: `CubicOut` has
    // index 25, so family 8 and form 1.
    const int index = static_cast<int>(easing) - static_cast<int>(Easing::RateIn);
    const auto form = static_cast<Form>(index % 3);
    const auto curve = [=](float at) { return rising(static_cast<Family>(index / 3), form, at, option); };
    // Each half runs the curve at double speed and half height: quadratic at t = 0.75 gives 1 -
    // 0.25 / 2 = 0.875.
    if (form == Form::InOut)
        return t < 0.5f ? curve(2 * t) / 2 : 1 - curve(2 - 2 * t) / 2;
    return form == Form::In ? curve(t) : 1 - curve(1 - t);
}

} // namespace engine
