/*
 * Splits a curve into adjoining cubic segments and evaluates its first or second integral at any
 * time from 0 to 1. BuildCurve fills the segments, then either Integrate or DoubleIntegrate
 * replaces their cubics and stores in each segment what the earlier ones add up to. An evaluation
 * then needs only the one segment that holds t.
 */
#include "kparticle/math/PolynomialCurve.h"

#include "kparticle/math/IntegralRange.h"

namespace KKP {
namespace {

/// A little past 1, so that the last instant of a life lies inside the last segment.
constexpr float kLastEnd = 1.01f;

} // namespace

bool PolynomialCurve::IsValidCurve(const AnimationCurve& curve) {
    const auto [begin, end] = curve.GetRange();
    // Keys make one segment fewer than their number, and a flat one is added at each end they do
    // not reach. Keys at 0.2, 0.6 and 1 take 2 + 1 + 0 = 3.
    return curve.GetKeyCount() < 2 || curve.GetKeyCount() - 1 + (begin != 0) + (end != 1) <= kMostSegments;
}

void PolynomialCurve::BuildCurve(const AnimationCurve& curve, float scale) {
    _count = 0;
    const auto& keys = curve.GetKeys();
    if (keys.size() < 2)
        return append({.d = curve.Evaluate(0) * scale}, kLastEnd);

    if (keys.front().time != 0)
        append({.d = keys.front().value * scale}, keys.front().time);
    for (int i = 0; i + 1 < curve.GetKeyCount(); ++i)
        append(segmentAfter(curve, i) * scale, keys[i + 1].time);
    if (keys.back().time != 1)
        append({.d = keys.back().value * scale}, kLastEnd);
    // The last segment may end at a key at 1, or early because append ignored what came after the
    // eighth. Either way it is stretched to cover the rest.
    segments().back().end = kLastEnd;
}

void PolynomialCurve::append(const Cubic& cubic, float end) {
    if (_count == kMostSegments)
        return;
    _segments[_count] = {cubic, _count > 0 ? _segments[_count - 1].end : 0, end};
    ++_count;
}

const PolynomialCurve::Segment& PolynomialCurve::segmentAt(float t) const {
    int index = 0;
    // A t exactly on a boundary belongs to the earlier segment, and one past the last end stays in
    // the last segment.
    while (index + 1 < _count && _segments[index].end < t)
        ++index;
    return _segments[index];
}

void PolynomialCurve::GenerateIntegrationCache() {
    float sum = 0;
    for (Segment& segment : segments()) {
        const float length = segment.end - segment.start;
        segment.integral = sum;
        sum += length * segment.cubic.integrated()(length);
    }
}

void PolynomialCurve::GenerateDoubleIntegrationCache() {
    float sum = 0;
    for (Segment& segment : segments()) {
        const float length = atLeast(segment.end - segment.start, 0);
        segment.doubleIntegral = sum;
        // The integral reached at the segment's start goes on adding over its whole length. For a
        // constant 4 cut at 0.5, the second segment gets integral 2 and doubleIntegral 0.25 * 2 =
        // 0.5.
        sum += length * length * segment.cubic(length) + length * segment.integral;
    }
}

void PolynomialCurve::Integrate() {
    GenerateIntegrationCache();
    for (Segment& segment : segments())
        segment.cubic = segment.cubic.integrated();
}

float PolynomialCurve::EvaluateIntegrated(float t) const {
    const Segment& segment = segmentAt(t);
    const float x = t - segment.start;
    return x * segment.cubic(x) + segment.integral;
}

Vec2 PolynomialCurve::FindMinMaxIntegrated() const {
    Vec2 range;
    for (const Segment& segment : std::span(_segments).first(_count))
        widenByPiece(range, *this, segment.cubic, segment.start, segment.end);
    return range;
}

void PolynomialCurve::DoubleIntegrate() {
    // The order matters: the first sums need the cubics as built, while the second sums need the
    // replaced cubics and the first sums.
    GenerateIntegrationCache();
    for (Segment& segment : segments())
        segment.cubic = segment.cubic.doubleIntegrated();
    GenerateDoubleIntegrationCache();
}

float PolynomialCurve::EvaluateDoubleIntegrated(float t) const {
    const Segment& segment = segmentAt(t);
    const float x = t - segment.start;
    // With the constant 4 cut at 0.5, t = 1 gives 0.25 * 2 + 2 * 0.5 + 0.5 = 2.
    return x * x * segment.cubic(x) + segment.integral * x + segment.doubleIntegral;
}

Vec2 PolynomialCurve::FindMinMaxDoubleIntegrated() const {
    return sampleDoubleIntegral(*this);
}

} // namespace KKP
