#pragma once

#include "kparticle/math/AnimationCurve.h"

namespace KKP {

/// A curve from 0 to 1 as up to eight cubics, made to be integrated in closed form.
class PolynomialCurve {
public:
    static constexpr int kMostSegments = 8;

    static bool IsValidCurve(const AnimationCurve& curve);
    /// Of a curve that is not valid, the eighth segment runs on to the end.
    void BuildCurve(const AnimationCurve& curve, float scale);

    // Each integration is done once and for good; only the operations named after it apply from then on.
    void Integrate();
    float EvaluateIntegrated(float t) const;
    Vec2 FindMinMaxIntegrated() const;

    void DoubleIntegrate();
    float EvaluateDoubleIntegrated(float t) const;
    Vec2 FindMinMaxDoubleIntegrated() const;

private:
    struct Segment {
        /// Over the time since the start.
        Cubic cubic;
        float start = 0;
        float end = 0;
        /// What the segments before it add up to.
        float integral = 0;
        float doubleIntegral = 0;
    };

    void append(const Cubic& cubic, float end);
    std::span<Segment> segments() { return std::span(_segments).first(_count); }
    const Segment& segmentAt(float t) const;
    void GenerateIntegrationCache();
    void GenerateDoubleIntegrationCache();

    std::array<Segment, kMostSegments> _segments;
    int _count = 0;
};

} // namespace KKP
