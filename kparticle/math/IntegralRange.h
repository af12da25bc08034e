#pragma once

#include "kparticle/math/Cubic.h"
#include "kparticle/math/Vectors.h"

// The search for the lowest and highest value of an integral, which both polynomial forms of a curve share.
namespace KKP {

/// Widens a range by what an integrated curve reaches within one of its pieces: where the integrand is 0, and at the
/// end.
void widenByPiece(Vec2& range, const auto& curve, const Cubic& piece, float start, float end) {
    const Cubic integrand = piece.integrand();
    float roots[3];
    const int count = CubicPolynomialRootsGeneric(roots, integrand.a, integrand.b, integrand.c, integrand.d);
    for (const float root : std::span(roots, count)) {
        if (const float time = start + root; start <= time && time < end)
            CalculateMinMax(range, curve.EvaluateIntegrated(time));
    }
    CalculateMinMax(range, curve.EvaluateIntegrated(end));
}

/// A double integral has no closed form for its turning points, so it is sampled.
Vec2 sampleDoubleIntegral(const auto& curve) {
    constexpr int kSamples = 20;
    Vec2 range;
    for (int i = 1; i <= kSamples; ++i)
        CalculateMinMax(range, curve.EvaluateDoubleIntegrated(static_cast<float>(i) / kSamples));
    return range;
}

} // namespace KKP
