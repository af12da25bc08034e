#include "engine/action/Easing.h"

#include <cmath>
#include <numbers>

namespace engine {
namespace {

constexpr float pi = std::numbers::pi_v<float>;

/// In the order of `Easing`, where each has an in, an out and an in-out form.
enum class Family { rate, elastic, bounce, back, sine, exponential, circle, quadratic, cubic, quartic, quintic };
enum class Form { in, out, inOut };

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
    case Family::rate: return std::pow(t, option);
    case Family::elastic: {
        const float period = option != 0 ? option : form == Form::inOut ? 0.45f : 0.3f;
        return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * pi / period);
    }
    case Family::bounce: return 1 - bounceOut(1 - t);
    case Family::back: {
        const float overshoot = form == Form::inOut ? 1.70158f * 1.525f : 1.70158f;
        return t * t * ((overshoot + 1) * t - overshoot);
    }
    case Family::sine: return 1 - std::cos(t * pi / 2);
    case Family::exponential: return std::exp2(10 * (t - 1));
    case Family::circle: return 1 - std::sqrt(1 - t * t);
    case Family::quadratic: return t * t;
    case Family::cubic: return t * t * t;
    case Family::quartic: return t * t * t * t;
    case Family::quintic: return t * t * t * t * t;
    }
    return t;
}

} // namespace

float eased(Easing easing, float t, float option) {
    if (easing < Easing::rateIn || easing > Easing::quinticInOut)
        return t;
    if (t <= 0 || t >= 1)
        return t <= 0 ? 0 : 1;
    if (easing == Easing::rateOut)
        return option > 0 ? std::pow(t, 1 / option) : 0;

    const int index = static_cast<int>(easing) - static_cast<int>(Easing::rateIn);
    const auto form = static_cast<Form>(index % 3);
    const auto curve = [=](float at) { return rising(static_cast<Family>(index / 3), form, at, option); };
    if (form == Form::inOut)
        return t < 0.5f ? curve(2 * t) / 2 : 1 - curve(2 - 2 * t) / 2;
    return form == Form::in ? curve(t) : 1 - curve(1 - t);
}

} // namespace engine
