#pragma once

#include "kparticle/math/MinMaxCurve.h"

namespace KKP {

/// The ways to evaluate a curve. A module chooses once, and then runs over its particles without asking again.
enum class ParticleSystemCurveEvalMode { Constant, Polynomial, TwoPolynomials, General };

constexpr ParticleSystemCurveEvalMode chooseEvalMode(bool constant, bool optimized, bool twoEnds) {
    using enum ParticleSystemCurveEvalMode;
    return constant ? Constant : !optimized ? General : twoEnds ? TwoPolynomials : Polynomial;
}

/// Evaluates a curve in one fixed way. It copies what the fast ways read, so that this can stay in registers.
template <ParticleSystemCurveEvalMode mode>
class CurveSampler {
public:
    explicit CurveSampler(const MinMaxCurve& curve)
        : _curve(curve), _scalar(curve.scalar), _polynomials(curve.polynomials) {}

    float operator()(float t, float weight) const {
        using enum ParticleSystemCurveEvalMode;
        if constexpr (mode == Constant)
            return _scalar;
        if constexpr (mode == Polynomial)
            return _polynomials.max.Evaluate(t);
        if constexpr (mode == TwoPolynomials)
            return LerpV(_polynomials.min.Evaluate(t), _polynomials.max.Evaluate(t), weight);
        const float upper = _scalar * _curve.maxCurve.Evaluate(t);
        if (_curve.minMaxState != MinMaxCurveState::TwoCurves)
            return upper;
        return LerpV(_scalar * _curve.minCurve.Evaluate(t), upper, weight);
    }

private:
    const MinMaxCurve& _curve;
    float _scalar;
    MinMaxOptimizedPolyCurves _polynomials;
};

/// Calls `use` with a sampler of that mode for each curve.
void withSamplers(ParticleSystemCurveEvalMode mode, auto use, const auto&... curves) {
    using enum ParticleSystemCurveEvalMode;
    switch (mode) {
    case Constant: return use(CurveSampler<Constant>(curves)...);
    case Polynomial: return use(CurveSampler<Polynomial>(curves)...);
    case TwoPolynomials: return use(CurveSampler<TwoPolynomials>(curves)...);
    case General: return use(CurveSampler<General>(curves)...);
    }
}

/// Calls `use` with the fastest sampler that suits the curve.
void withSampler(const MinMaxCurve& curve, auto use) {
    const MinMaxCurveState state = curve.minMaxState;
    withSamplers(chooseEvalMode(state == MinMaxCurveState::Scalar, curve.isOptimized, hasTwoEnds(state)), use, curve);
}

} // namespace KKP
