#pragma once

#include "kparticle/math/Affine.h"
#include "kparticle/modules/CurveSampler.h"

namespace KKP {

/// A vector over a particle's life, as a curve for each axis. Each axis has its own random weight.
struct AxisCurves {
    MinMaxCurve x;
    MinMaxCurve y;
    MinMaxCurve z;
    bool inWorldSpace = false;

    bool allOptimized() const { return x.isOptimized && y.isOptimized && z.isOptimized; }
    /// One mode serves all three, so an axis with two ends among axes with one keeps only its upper end.
    ParticleSystemCurveEvalMode evalMode() const;
    Vec3 evaluate(float t, Vec3 weights) const {
        return {Evaluate(x, t, weights.x), Evaluate(y, t, weights.y), Evaluate(z, t, weights.z)};
    }

    /// Calls `use` with a function from age and weights to the vector.
    void withVectorSampler(ParticleSystemCurveEvalMode mode, auto use) const {
        const auto combine = [&](auto alongX, auto alongY, auto alongZ) {
            use([=](float t, Vec3 weights) {
                return Vec3{alongX(t, weights.x), alongY(t, weights.y), alongZ(t, weights.z)};
            });
        };
        withSamplers(mode, combine, x, y, z);
    }

    /// Calls `use` with two such functions: for the integral from birth on, and for the double integral.
    void withIntegrals(auto use) const {
        if (allOptimized())
            useIntegrals(std::array{x.polynomials, y.polynomials, z.polynomials}, use);
        else
            useIntegrals(std::array{x.generalPolynomials(), y.generalPolynomials(), z.generalPolynomials()}, use);
    }

    /// The box of one kind of range of each axis, times a factor, in the space of the emitter.
    Box boundsOf(Vec2 (MinMaxCurve::*range)() const, float factor, const Mat4& localToWorld) const;

    void transferCurves(auto& transfer) {
        transfer.Transfer(x, "x");
        transfer.Transfer(y, "y");
        transfer.Transfer(z, "z");
    }

private:
    static void useIntegrals(auto once, auto use) {
        auto twice = once;
        for (size_t axis = 0; axis < once.size(); ++axis) {
            once[axis].Integrate();
            twice[axis].DoubleIntegrate();
        }
        const auto integral = [&](float t, Vec3 weights) {
            return Vec3{once[0].EvaluateIntegrated(t, weights.x), once[1].EvaluateIntegrated(t, weights.y),
                        once[2].EvaluateIntegrated(t, weights.z)};
        };
        const auto doubleIntegral = [&](float t, Vec3 weights) {
            return Vec3{twice[0].EvaluateDoubleIntegrated(t, weights.x),
                        twice[1].EvaluateDoubleIntegrated(t, weights.y),
                        twice[2].EvaluateDoubleIntegrated(t, weights.z)};
        };
        use(integral, doubleIntegral);
    }
};

} // namespace KKP
