/*
 * Turns time into eased progress on a cubic timing curve. `bezierByTime` first finds the parameter
 * at which the curve's x equals the time, then evaluates y there. `cardano` solves the cubic in
 * closed form, and its answer is checked by putting it back into the curve; where it fails,
 * bisection takes over.
 */
#include "engine/action/BezierTiming.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <optional>

namespace engine::tween {
namespace {

constexpr float kThird = 1.0f / 3.0f;
constexpr float kTwoPi = 6.2831855f;
constexpr float kFourPi = 12.566371f;

bool isOnCurve(float t) {
    return t >= 0 && t <= 1;
}

// Cuts towards zero, which also pulls a root just off the curve back onto it: 1.00004 becomes 1.
float cutToFourDecimals(float root) {
    return static_cast<float>(std::trunc(root * 10000) / 10000.0);
}

/// The largest root within 0..1, else the last one.
float chooseRoot(std::initializer_list<float> roots) {
    std::optional<float> best;
    for (const float root : roots) {
        if (isOnCurve(root))
            best = best ? max(*best, root) : root;
    }
    // With no root on the curve the result lies outside 0..1, which `bezierByTime` detects.
    return best.value_or(*std::rbegin(roots));
}

// Three real roots, found through cosines a third of a turn apart. The caller's negative
// discriminant implies a negative `p`, so the square root is real.
float chooseOfThreeRoots(float p, float q, float shift) {
    const float mp3 = p * -kThird;
    const float r = std::sqrt(mp3 * mp3 * mp3);
    // Rounding can push the quotient just past 1, where `acos` would give no number.
    const float phi = std::acos(std::clamp(static_cast<float>(-double{q} / (2.0 * r)), -1.0f, 1.0f));
    const float t1 = 2 * crt(r);
    const auto root = [&](float turn) {
        return cutToFourDecimals(std::fma(t1, std::cos((phi + turn) * kThird), -shift));
    };
    return chooseRoot({root(0), root(kTwoPi), root(kFourPi)});
}

/// One coordinate of the curve.
float coordinateAt(float p1, float p2, float t) {
    // The usual cubic weights with the end points 0 and 1 filled in, so t = 0 gives 0 and t = 1
    // gives 1 for any control points.
    return t * std::fma((1 - t) * std::fma(p2 - p1, t, p1), 3.0f, t * t);
}

// Relies on x growing with t, as it does while both control values lie within 0..1. Each of the 24
// halvings settles one more bit.
float bisect(float p1x, float p2x, float x) {
    constexpr int kMantissaBits = 24;
    float low = 0;
    float high = 1;
    for (int step = 0; step < kMantissaBits; ++step) {
        const float middle = (low + high) / 2;
        (coordinateAt(p1x, p2x, middle) < x ? low : high) = middle;
    }
    return (low + high) / 2;
}

} // namespace

float crt(float value) {
    // `pow` gives no number for a negative base with a fractional exponent, so the sign is set
    // aside and put back.
    return std::copysign(static_cast<float>(std::pow(std::fabs(double{value}), 1.0 / 3.0)), value);
}

float max(float a, float b) {
    return a > b ? a : b;
}

float cardano(float p1x, float p2x, float x) {
    const float pa = x, pb = x - p1x, pc = x - p2x, pd = x - 1;
    // The reciprocal of the cubic coefficient. With p1x = 1/3 and p2x = 2/3 the curve is a
    // straight line and the divisor is zero, give or take rounding.
    const float rd = 1 / (pd + ((3 * pb - pa) - 3 * pc));
    const float a2 = (std::fma(3.0f, pa, -6 * pb) + 3 * pc) * rd;
    const float a1 = (3 * pb - 3 * pa) * rd;
    const float a0 = pa * rd;

    // Replacing t by s - a2 / 3 removes the square term and leaves s^3 + p * s + q = 0. Each root
    // found for s needs `shift` taken off again.
    const float shift = a2 * kThird;
    const float p = (3 * a1 - a2 * a2) * kThird;
    const float p3 = p * kThird;
    const float q = (2 * a2 * a2 * a2 - 9 * a2 * a1 + 27 * a0) / 27;
    const float q2 = q * 0.5f;
    // Its sign tells the cases apart: negative for three real roots, zero for a repeated one,
    // positive for a single one.
    const float discriminant = q2 * q2 + p3 * p3 * p3;

    if (discriminant < 0)
        return chooseOfThreeRoots(p, q, shift);
    if (discriminant == 0) {
        const float u1 = -crt(q2);
        return chooseRoot({2 * u1 - shift, -u1 - shift});
    }
    const float sd = std::sqrt(discriminant);
    return crt(sd - q2) - crt(q2 + sd) - shift;
}

float bezierByTime(float p1x, float p1y, float p2x, float p2y, float x) {
    // At the very ends rounding lifts the true root off the curve, and another one would be taken.
    if (x <= 0)
        return 0;
    if (x >= 1)
        return 1;

    // The closed form divides by the cubic coefficient, so it is lost where that is zero or nearly so.
    constexpr float kTolerance = 1e-3f;
    float t = cardano(p1x, p2x, x);
    // A result that is not a number fails `isOnCurve` as well, so it also leads to the bisection.
    if (!isOnCurve(t) || std::fabs(coordinateAt(p1x, p2x, t) - x) > kTolerance)
        t = bisect(p1x, p2x, x);
    return coordinateAt(p1y, p2y, t);
}

} // namespace engine::tween
