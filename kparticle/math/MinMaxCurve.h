#pragma once

#include "kparticle/math/OptimizedPolynomialCurve.h"
#include "kparticle/math/PolynomialCurve.h"
#include "nimbrel/reader/ParticleData.h"

namespace KKP {

struct MinMaxAnimationCurves {
    AnimationCurve maxCurve;
    AnimationCurve minCurve;
};

/// Both ends of a MinMaxCurve in one polynomial form. A weight of 1 means the upper end.
template <class Form>
struct PolynomialPair {
    Form max;
    Form min;

    PolynomialPair& Integrate() {
        max.Integrate();
        min.Integrate();
        return *this;
    }
    PolynomialPair& DoubleIntegrate() {
        max.DoubleIntegrate();
        min.DoubleIntegrate();
        return *this;
    }
    float EvaluateIntegrated(float t, float weight) const {
        return LerpV(min.EvaluateIntegrated(t), max.EvaluateIntegrated(t), weight);
    }
    float EvaluateDoubleIntegrated(float t, float weight) const {
        return LerpV(min.EvaluateDoubleIntegrated(t), max.EvaluateDoubleIntegrated(t), weight);
    }
    Vec2 FindMinMaxIntegrated() const { return joined(max.FindMinMaxIntegrated(), min.FindMinMaxIntegrated()); }
    Vec2 FindMinMaxDoubleIntegrated() const {
        return joined(max.FindMinMaxDoubleIntegrated(), min.FindMinMaxDoubleIntegrated());
    }

private:
    static Vec2 joined(Vec2 a, Vec2 b) { return {std::min(a.x, b.x), std::max(a.y, b.y)}; }
};
using MinMaxOptimizedPolyCurves = PolynomialPair<OptimizedPolynomialCurve>;
using MinMaxPolyCurves = PolynomialPair<PolynomialCurve>;

/// Whether the value lies by chance between two ends. Otherwise the max curve is both.
constexpr bool hasTwoEnds(MinMaxCurveState state) {
    return state == MinMaxCurveState::TwoCurves || state == MinMaxCurveState::TwoScalars;
}

/// False when an end does not fit the form.
bool BuildCurves(MinMaxOptimizedPolyCurves& pair, const MinMaxAnimationCurves& curves, float scale,
                 MinMaxCurveState state);
void BuildCurves(MinMaxPolyCurves& pair, const MinMaxAnimationCurves& curves, float scale, MinMaxCurveState state);
bool CurvesSupportProcedural(const MinMaxAnimationCurves& curves, MinMaxCurveState state);

/// A number of a module: a constant, a curve from 0 to 1, or by chance between two of either; all times `scalar`. The
/// constant 1 at first.
struct MinMaxCurve : MinMaxAnimationCurves {
    float scalar = 1;
    MinMaxCurveState minMaxState = MinMaxCurveState::Scalar;
    /// With the scalar folded in. Stale after any change until `rebuild`.
    MinMaxOptimizedPolyCurves polynomials;
    bool isOptimized = false;

    MinMaxCurve();
    void rebuild();
    void limitScalar(float low, float high);

    /// The lowest and highest value of the curves in use, times the scalar: a negative one leaves them reversed.
    Vec2 FindMinMax() const;
    Vec2 FindMinMaxIntegrated() const;
    Vec2 FindMinMaxDoubleIntegrated() const;
    MinMaxPolyCurves generalPolynomials() const;

    template <class Kind>
    void Transfer(Kind& transfer) {
        transfer.Transfer(scalar, "scalar");
        transfer.Transfer(maxCurve, "maxCurve");
        transfer.Transfer(minCurve, "minCurve");
        transfer.template TransferAs<int16_t>(minMaxState, "minMaxState");
        if (Kind::kReads)
            rebuild();
    }
};

float Evaluate(const MinMaxCurve& curve, float t, float randomWeight);
/// The largest constant of a curve; of one with keys, its scalar.
float CurveGetMaxValue(const MinMaxCurve& curve);

/// Calls `use` with a copy of the curve's polynomials in the best form there is, to be integrated.
auto withPolynomials(const MinMaxCurve& curve, auto use) {
    return curve.isOptimized ? use(MinMaxOptimizedPolyCurves(curve.polynomials)) : use(curve.generalPolynomials());
}

} // namespace KKP
