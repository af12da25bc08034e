#pragma once

#include "engine/base/Mat4.h"

#include <algorithm>
#include <limits>

/// The module particle system. It works in three dimensions on the engine's own value types.
namespace KKP {

using engine::Box;
using engine::Mat4;
using engine::Quaternion;
using engine::Vec2;
using engine::Vec3;

inline constexpr float kInfinity = std::numeric_limits<float>::infinity();
inline constexpr float kTwoPi = 6.2831855f;
inline constexpr Vec3 kUnitX{1, 0, 0};
inline constexpr Vec3 kUnitY{0, 1, 0};
inline constexpr Vec3 kUnitZ{0, 0, 1};

constexpr Vec3& operator+=(Vec3& sum, Vec3 addend) {
    return sum = sum + addend;
}
constexpr float dot(Vec3 a, Vec3 b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
constexpr Vec3 cross(Vec3 a, Vec3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
constexpr Vec3 scaled(Vec3 v, Vec3 scale) {
    return {v.x * scale.x, v.y * scale.y, v.z * scale.z};
}
/// Undoes a multiplication; with a scale next to nothing the value stays as it is.
inline float unscaled(float value, float scale) {
    return std::abs(scale) > 1e-5f ? value / scale : value;
}
inline Vec3 unscaled(Vec3 v, Vec3 scale) {
    return {unscaled(v.x, scale.x), unscaled(v.y, scale.y), unscaled(v.z, scale.z)};
}
constexpr Vec3 lowest(Vec3 a, Vec3 b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}
constexpr Vec3 highest(Vec3 a, Vec3 b) {
    return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}
constexpr bool isBelowInAll(Vec3 a, Vec3 b) {
    return a.x < b.x && a.y < b.y && a.z < b.z;
}
/// Length 1, or zero for a vector too short to have a direction.
inline Vec3 normalized(Vec3 v) {
    const float length = v.length();
    return length > std::numeric_limits<float>::epsilon() ? Vec3{v.x / length, v.y / length, v.z / length} : Vec3{};
}

template <class T>
constexpr T LerpV(T from, T to, float t) {
    return from * (1 - t) + to * t;
}

/// Like std::clamp, but what is no number becomes `low`.
constexpr float within(float value, float low, float high) {
    const float raised = value > low ? value : low;
    return raised < high ? raised : high;
}
constexpr float atLeast(float value, float low) {
    return value > low ? value : low;
}
/// Toward zero and held within the range of an int; 0 for what is no number.
constexpr int truncated(float value) {
    constexpr float kLargest = 2147483520.0f;
    return value == value ? static_cast<int>(within(value, -kLargest, kLargest)) : 0;
}

/// Widens the range from x to y by one value.
constexpr void CalculateMinMax(Vec2& range, float value) {
    range = {std::min(range.x, value), std::max(range.y, value)};
}

} // namespace KKP
