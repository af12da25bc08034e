#include "Classes/Tool/CoreFunc.h"
#include "engine/base/Random.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>
#include <span>

using namespace engine;

namespace {

constexpr double kPi = std::numbers::pi;

int drawByWeight(std::span<const int> weights) {
    const auto total = std::accumulate(weights.begin(), weights.end(), std::int64_t{0});
    if (total <= 0)
        return -1;
    auto rest = Random::shared().next() % total;
    int index = 0;
    while ((rest -= weights[index]) >= 0)
        ++index;
    return index;
}

/// A whole number from 0 up to, but not including, the span.
float drawWithin(float span) {
    return static_cast<float>(Random::effects().below(static_cast<int>(span)));
}

} // namespace

int CoreFunc::GetRandomIndexForRatioArray(const int* weights, int count) {
    return count > 0 ? drawByWeight({weights, static_cast<std::size_t>(count)}) : -1;
}

int CoreFunc::GetRandomIndexForRatioArray1(const std::vector<int>& weights, unsigned count) {
    return drawByWeight({weights.data(), std::min<std::size_t>(count, weights.size())});
}

float CoreFunc::ToAngle(float radians) {
    return static_cast<float>(radians / kPi * 180);
}

float CoreFunc::ToRadian(float degrees) {
    return static_cast<float>(degrees * kPi / 180);
}

float CoreFunc::RotateKForAngle(float k, float angle) {
    return static_cast<float>(std::tan(std::atan(double{k}) + angle * kPi / 180));
}

float CoreFunc::GetAngleForLine(Vec2 a, Vec2 b) {
    // The effects that turn by this angle were tuned with the rough value.
    constexpr double kRoughPi = 3.14;
    if (a == b)
        return 0;
    return static_cast<float>(std::atan(double{b.y - a.y} / (b.x - a.x)) / kRoughPi * 180);
}

float CoreFunc::getAngleForPiont(Vec2 a, Vec2 b) {
    const Vec2 way = b - a;
    if (way.y == 0)
        return 0;
    if (way.x == 0)
        return way.y > 0 ? 0 : 180;
    return static_cast<float>(std::atan2(double{way.x}, double{way.y}) / kPi * 180);
}

float CoreFunc::GetKForLine(Vec2 a, Vec2 b) {
    return a.x == b.x ? 0 : (b.y - a.y) / (b.x - a.x);
}

float CoreFunc::GetLengthForLine(Vec2 a, Vec2 b) {
    return a.distance(b);
}

Vec2 CoreFunc::GetKVer2ForLine(Vec2 a, Vec2 b) {
    return (b - a).normalized();
}

Vec2 CoreFunc::GetPointForRate(Vec2 a, Vec2 b, float length) {
    return a == b ? b : GetKVer2ForLine(a, b) * length;
}

Vec2 CoreFunc::GetPointForLine(Vec2 a, Vec2 b, float fraction) {
    return a + (b - a) * fraction;
}

Vec2 CoreFunc::GetLinePointForDistance(Vec2 a, Vec2 b, float distance) {
    return a + GetKVer2ForLine(a, b) * distance;
}

float CoreFunc::GetLinePointForPositionY(Vec2 a, Vec2 b, float x) {
    return GetKForLine(a, b) * (x - b.x) + b.y;
}

float CoreFunc::GetLinePointForPositionX(Vec2 a, Vec2 b, float y) {
    const float k = GetKForLine(a, b);
    return k == 0 ? b.x : b.x + (y - b.y) / k;
}

PointArray CoreFunc::GetLinePointArray(Vec2 a, Vec2 b, float step) {
    PointArray points;
    const int count = step > 0 ? static_cast<int>(a.distance(b) / step) : 0;
    for (int i = 1; i <= count; ++i)
        points.append(GetLinePointForDistance(a, b, static_cast<float>(i) * step));
    return points;
}

Vec2 CoreFunc::GetPointForTwoLine(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    const float turn = (b - a).cross(d - c);
    return turn == 0 ? c : GetPointForLine(c, d, (c - a).cross(b - a) / turn);
}

float CoreFunc::GetBezierDot(float p0, float p1, float t) {
    return p0 + (p1 - p0) * t;
}

PointArray CoreFunc::GetBezierPointArray(Vec2 a, Vec2 b) {
    constexpr float kPointSpacing = 30;
    constexpr float kSwing = 500;
    constexpr float kBelowTop = 100;
    if (a == b)
        return {};

    const auto [low, high] = std::minmax(a.y, b.y);
    Vec2 control;
    control.x = std::min(a.x, b.x) + drawWithin(std::abs(b.x - a.x)) + (a.x < b.x ? kSwing : -kSwing);
    control.y = std::min(high - kBelowTop, low + drawWithin(high - low));

    PointArray points;
    const int count = std::max(1, static_cast<int>(a.distance(b) / kPointSpacing));
    for (int i = 0; i < count; ++i) {
        const float t = static_cast<float>(i) / static_cast<float>(count);
        points.append(lerp(lerp(a, control, t), lerp(control, b, t), t));
    }
    return points;
}

Vec2 CoreFunc::getControlPoint(Vec2 p1, Vec2 p2, Vec2 q, Vec2 start, Vec2 end) {
    return p1 == p2 ? start : start + (q - p1) * (start.distance(end) / p1.distance(p2));
}

bool CoreFunc::IsMove(Vec2 a, Vec2 b) {
    constexpr float kTapTolerance = 50;
    return std::abs(a.x - b.x) > kTapTolerance || std::abs(a.y - b.y) > kTapTolerance;
}
