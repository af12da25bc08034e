/*
 * Turns an animation curve of up to three keys into two cubics that meet at `split`, then
 * evaluates the curve or its running integrals from them. A successful BuildOptimizedCurve comes
 * first. After it, Integrate or DoubleIntegrate may rewrite the coefficients in place for the
 * evaluation that shares its name.
 */
#include "kparticle/math/OptimizedPolynomialCurve.h"

#include "kparticle/math/IntegralRange.h"

namespace KKP {
namespace {

constexpr int kMostKeys = 3;

} // namespace

bool OptimizedPolynomialCurve::BuildOptimizedCurve(const AnimationCurve& curve, float scale) {
    if (!IsValidPolynomialCurve(curve))
        return false;
    const int keys = curve.GetKeyCount();
    first = (keys < 2 ? Cubic{.d = curve.Evaluate(0)} : segmentAfter(curve, 0)) * scale;
    second = keys == kMostKeys ? segmentAfter(curve, 1) * scale : first;
    // With fewer than three keys the split is 1, so the first cubic alone covers the whole of 0 to
    // 1.
    split = keys == kMostKeys ? curve.GetKeys()[1].time : 1;
    return true;
}

void OptimizedPolynomialCurve::Integrate() {
    first = first.integrated();
    second = second.integrated();
}

float OptimizedPolynomialCurve::EvaluateIntegrated(float t) const {
    const float before = std::min(t, split);
    const float after = atLeast(t - split, 0);
    // The coefficients now hold the integral divided by its time, which is again a cubic, so the
    // time is multiplied back in here. A constant 2 stays 2 and gives 2t.
    return before * first(before) + after * second(after);
}

Vec2 OptimizedPolynomialCurve::FindMinMaxIntegrated() const {
    Vec2 range;
    widenByPiece(range, *this, first, 0, split);
    widenByPiece(range, *this, second, split, 1);
    return range;
}

void OptimizedPolynomialCurve::DoubleIntegrate() {
    // This needs `first` as it was built, so it must run before the next line overwrites it.
    integralAtSplit = split * first.integrated()(split);
    first = first.doubleIntegrated();
    second = second.doubleIntegrated();
}

float OptimizedPolynomialCurve::EvaluateDoubleIntegrated(float t) const {
    const float before = std::min(t, split);
    const float after = atLeast(t - split, 0);
    // The last term carries on the slope reached at the split. A constant 2 split at 0.5 gives
    // 0.25 + 0.25 + 1 * 0.5 = 1 at t = 1.
    return before * before * first(before) + after * after * second(after) + integralAtSplit * after;
}

Vec2 OptimizedPolynomialCurve::FindMinMaxDoubleIntegrated() const {
    return sampleDoubleIntegral(*this);
}

bool IsValidPolynomialCurve(const AnimationCurve& curve) {
    constexpr float kSlack = 0.0001f;
    if (curve.GetKeyCount() < 2)
        return true;
    const auto [begin, end] = curve.GetRange();
    return curve.GetKeyCount() <= kMostKeys && std::abs(begin) <= kSlack && std::abs(end - 1) <= kSlack;
}

void ConstrainToPolynomialCurve(AnimationCurve& curve) {
    // Keys after the third go, and the outer two of the rest move to the ends: 0.2, 0.5, 0.7, 0.9
    // becomes 0, 0.5, 1.
    curve.RemoveKeys(std::min(kMostKeys, curve.GetKeyCount()), curve.GetKeyCount());
    if (auto& keys = curve.EditKeys(); keys.size() >= 2) {
        keys.front().time = 0;
        keys.back().time = 1;
    }
}

bool SetPolynomialCurveToValue(AnimationCurve& curve, OptimizedPolynomialCurve& polynomial, float value) {
    curve.Assign({{0, value}, {1, value}});
    return polynomial.BuildOptimizedCurve(curve, 1);
}

bool SetPolynomialCurveToLinear(AnimationCurve& curve, OptimizedPolynomialCurve& polynomial) {
    curve.Assign({{0, 0, 0, 1}, {1, 1, 1, 0}});
    return polynomial.BuildOptimizedCurve(curve, 1);
}

} // namespace KKP
