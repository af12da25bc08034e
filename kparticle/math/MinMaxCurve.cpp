/*
 * Evaluates a module's number and finds its range, whether it is constant, a curve or random
 * between two ends. The keys are the source, and the polynomials are derived from them with the
 * scalar multiplied in, so a change to keys, scalar or state has to be followed by a rebuild. If
 * the keys do not fit the optimized form, evaluation goes back to the keys, and integration uses a
 * general form built on demand.
 */
#include "kparticle/math/MinMaxCurve.h"

namespace KKP {
namespace {

const AnimationCurve& lowerEnd(const MinMaxAnimationCurves& curves, MinMaxCurveState state) {
    // With a single end both polynomials come from the max curve, so blending them gives the same
    // value at any weight.
    return hasTwoEnds(state) ? curves.minCurve : curves.maxCurve;
}

float firstValue(const AnimationCurve& curve) {
    return curve.GetKeys().empty() ? 0 : curve.GetKeys().front().value;
}

void widenByCurve(Vec2& range, const AnimationCurve& curve) {
    const auto& keys = curve.GetKeys();
    if (!keys.empty())
        CalculateMinMax(range, keys.front().value);
    for (int i = 0; i + 1 < curve.GetKeyCount(); ++i) {
        // The cubic runs in time since key i, hence the comparison with `keys[i].time + turn`
        // below. Its extremes lie at its ends or where the derivative, 3 a x^2 + 2 b x + c, is 0.
        const Cubic segment = segmentAfter(curve, i);
        float turns[2];
        const int count = QuadraticPolynomialRootsGeneric(turns, 3 * segment.a, 2 * segment.b, segment.c);
        for (const float turn : std::span(turns, count)) {
            if (turn >= 0 && keys[i].time + turn < keys[i + 1].time)
                CalculateMinMax(range, segment(turn));
        }
        CalculateMinMax(range, segment(keys[i + 1].time - keys[i].time));
    }
}

} // namespace

bool BuildCurves(MinMaxOptimizedPolyCurves& pair, const MinMaxAnimationCurves& curves, float scale,
                 MinMaxCurveState state) {
    // If the max curve does not fit, the min curve is not built, so the pair is usable only when
    // this returns true.
    return pair.max.BuildOptimizedCurve(curves.maxCurve, scale) &&
           pair.min.BuildOptimizedCurve(lowerEnd(curves, state), scale);
}

void BuildCurves(MinMaxPolyCurves& pair, const MinMaxAnimationCurves& curves, float scale, MinMaxCurveState state) {
    pair.max.BuildCurve(curves.maxCurve, scale);
    pair.min.BuildCurve(lowerEnd(curves, state), scale);
}

bool CurvesSupportProcedural(const MinMaxAnimationCurves& curves, MinMaxCurveState state) {
    return PolynomialCurve::IsValidCurve(curves.maxCurve) && PolynomialCurve::IsValidCurve(lowerEnd(curves, state));
}

MinMaxCurve::MinMaxCurve() {
    SetPolynomialCurveToValue(maxCurve, polynomials.max, 1);
    SetPolynomialCurveToValue(minCurve, polynomials.min, 0);
}

void MinMaxCurve::rebuild() {
    isOptimized = BuildCurves(polynomials, *this, scalar, minMaxState);
}

void MinMaxCurve::limitScalar(float low, float high) {
    scalar = within(scalar, low, high);
    // The polynomials still contain the old scalar.
    rebuild();
}

Vec2 MinMaxCurve::FindMinMax() const {
    // Inverted, so that the first value met becomes both the lowest and the highest.
    Vec2 range(kInfinity, -kInfinity);
    widenByCurve(range, maxCurve);
    if (hasTwoEnds(minMaxState))
        widenByCurve(range, minCurve);
    // The keys do not contain the scalar: values from 0.2 to 1 with a scalar of 5 give 1 to 5.
    return range * scalar;
}

Vec2 MinMaxCurve::FindMinMaxIntegrated() const {
    // The pair is taken by value because `Integrate` changes it in place; the curve keeps its own
    // polynomials for `Evaluate`.
    return withPolynomials(*this, [](auto pair) { return pair.Integrate().FindMinMaxIntegrated(); });
}

Vec2 MinMaxCurve::FindMinMaxDoubleIntegrated() const {
    return withPolynomials(*this, [](auto pair) { return pair.DoubleIntegrate().FindMinMaxDoubleIntegrated(); });
}

MinMaxPolyCurves MinMaxCurve::generalPolynomials() const {
    MinMaxPolyCurves pair;
    BuildCurves(pair, *this, scalar, minMaxState);
    return pair;
}

float Evaluate(const MinMaxCurve& curve, float t, float randomWeight) {
    if (curve.minMaxState == MinMaxCurveState::Scalar)
        return curve.scalar;
    if (curve.minMaxState == MinMaxCurveState::TwoScalars)
        return LerpV(curve.scalar * firstValue(curve.minCurve), curve.scalar * firstValue(curve.maxCurve),
                     randomWeight);

    const auto valueOf = [&](const OptimizedPolynomialCurve& polynomial, const AnimationCurve& keys) {
        // Only the keys still need the scalar; multiplying the polynomial too would apply it
        // twice.
        return curve.isOptimized ? polynomial.Evaluate(t) : curve.scalar * keys.Evaluate(t);
    };
    const float upper = valueOf(curve.polynomials.max, curve.maxCurve);
    if (curve.minMaxState != MinMaxCurveState::TwoCurves)
        return upper;
    return LerpV(valueOf(curve.polynomials.min, curve.minCurve), upper, randomWeight);
}

float CurveGetMaxValue(const MinMaxCurve& curve) {
    if (curve.minMaxState != MinMaxCurveState::TwoScalars)
        return curve.scalar;
    // A negative scalar can make the min curve's constant the larger one: -2 times 0.5 and 1 gives
    // -1 and -2.
    return std::max(curve.scalar * firstValue(curve.minCurve), curve.scalar * firstValue(curve.maxCurve));
}

} // namespace KKP
