#pragma once

#include "kparticle/math/AnimationCurve.h"

namespace KKP {

/// A curve of up to three keys from 0 to 1 as two cubics, which need no search: what modules evaluate per particle.
struct OptimizedPolynomialCurve {
    Cubic first;
    /// Over the time since the split.
    Cubic second;
    float split = 1;
    /// The first integral at the split, kept by DoubleIntegrate.
    float integralAtSplit = 0;

    /// False, and nothing changed, when the curve does not fit.
    bool BuildOptimizedCurve(const AnimationCurve& curve, float scale);
    float Evaluate(float t) const { return t <= split ? first(t) : second(t - split); }

    // Each integration is done once and for good; only the operations named after it apply from then on.
    void Integrate();
    float EvaluateIntegrated(float t) const;
    Vec2 FindMinMaxIntegrated() const;

    void DoubleIntegrate();
    float EvaluateDoubleIntegrated(float t) const;
    Vec2 FindMinMaxDoubleIntegrated() const;
};

bool IsValidPolynomialCurve(const AnimationCurve& curve);
/// Drops and moves keys until the curve fits.
void ConstrainToPolynomialCurve(AnimationCurve& curve);
bool SetPolynomialCurveToValue(AnimationCurve& curve, OptimizedPolynomialCurve& polynomial, float value);
bool SetPolynomialCurveToLinear(AnimationCurve& curve, OptimizedPolynomialCurve& polynomial);

} // namespace KKP
