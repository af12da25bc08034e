/*
 * Small value types for 2D and 3D arithmetic, in floats and mostly usable at compile time. The
 * larger shapes are built from the smaller: a rectangle is an origin and a size, and its edges and
 * centre are worked out on demand, so nothing has to be kept in step. Comparisons are exact,
 * without a tolerance, so results of different calculations may differ in the last bit.
 */
#pragma once

#include <cmath>
#include <numbers>

namespace engine {

constexpr float toRadians(float degrees) {
    return degrees * (std::numbers::pi_v<float> / 180);
}
constexpr float toDegrees(float radians) {
    return radians * (180 / std::numbers::pi_v<float>);
}

/// A point or a direction, y up.
struct Vec2 {
    float x = 0;
    float y = 0;

    constexpr Vec2() = default;
    /// Takes any numbers, so that cell and pixel arithmetic needs no casts.
    constexpr Vec2(auto x, auto y) requires requires {
        // The constructor takes part only for types whose product works with a float, so other
        // pairs are rejected at the call and not inside the body. Whole numbers above 2^24 may
        // lose their last digits: 16777217 becomes 16777216.
        x* y * 1.0f;
    } : x(static_cast<float>(x)), y(static_cast<float>(y)) {
    }

    constexpr bool operator==(const Vec2&) const = default;
    constexpr Vec2 operator+(Vec2 other) const { return {x + other.x, y + other.y}; }
    constexpr Vec2 operator-(Vec2 other) const { return {x - other.x, y - other.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float factor) const { return {x * factor, y * factor}; }
    constexpr Vec2 operator/(float divisor) const { return {x / divisor, y / divisor}; }
    // The compound forms go through the plain operators, so a change to those reaches both.
    constexpr Vec2& operator+=(Vec2 other) { return *this = *this + other; }
    constexpr Vec2& operator-=(Vec2 other) { return *this = *this - other; }
    constexpr Vec2& operator*=(float factor) { return *this = *this * factor; }

    constexpr float dot(Vec2 other) const { return x * other.x + y * other.y; }
    // Positive when `other` lies counter-clockwise of this vector: (1, 0) with (0, 1) gives 1, and
    // the reverse gives -1. Parallel vectors give 0.
    constexpr float cross(Vec2 other) const { return x * other.y - y * other.x; }
    // Saves the root where lengths are merely compared.
    constexpr float lengthSquared() const { return dot(*this); }
    float length() const { return std::sqrt(lengthSquared()); }
    float distance(Vec2 other) const { return (*this - other).length(); }
    /// Length 1; the zero vector stays zero.
    Vec2 normalized() const;
    /// Radians, counter-clockwise from the x axis.
    float angle() const { return std::atan2(y, x); }
    /// Radians from 0 to pi.
    float angleBetween(Vec2 other) const { return std::atan2(std::abs(cross(other)), dot(other)); }
    /// Turned counter-clockwise about the origin.
    Vec2 rotated(float radians) const;
};

constexpr Vec2 operator*(float factor, Vec2 vector) {
    return vector * factor;
}
// `t` is not clamped, so eased values may overshoot: from 10 to 20 at 1.5 gives -5 + 30 = 25.
constexpr Vec2 lerp(Vec2 from, Vec2 to, float t) {
    return from * (1 - t) + to * t;
}

struct Size {
    float width = 0;
    float height = 0;

    constexpr Size() = default;
    // The same constraint and casts as in `Vec2`.
    constexpr Size(auto width, auto height) requires requires {
        width* height * 1.0f;
    } : width(static_cast<float>(width)), height(static_cast<float>(height)) {
    }

    constexpr bool operator==(const Size&) const = default;
    constexpr Size operator*(float factor) const { return {width * factor, height * factor}; }
    constexpr Size operator/(float divisor) const { return {width / divisor, height / divisor}; }
    // Relative to the size's own corner; `Rect::center` adds the origin.
    constexpr Vec2 center() const { return {width / 2, height / 2}; }
};

// The origin is the corner with the smallest x and y, which holds only while width and height are
// not negative. With a negative width `maxX` falls below `minX`, and `contains` is false for every
// point.
struct Rect {
    Vec2 origin;
    Size size;

    constexpr Rect() = default;
    constexpr Rect(Vec2 origin, Size size) : origin(origin), size(size) {}
    constexpr Rect(auto x, auto y, auto width, auto height) : origin(x, y), size(width, height) {}

    constexpr bool operator==(const Rect&) const = default;
    constexpr float minX() const { return origin.x; }
    constexpr float maxX() const { return origin.x + size.width; }
    constexpr float minY() const { return origin.y; }
    constexpr float maxY() const { return origin.y + size.height; }
    constexpr Vec2 center() const { return origin + size.center(); }
    /// Borders count as inside.
    constexpr bool contains(Vec2 p) const { return p.x >= minX() && p.x <= maxX() && p.y >= minY() && p.y <= maxY(); }
    // Two rectangles are apart when one ends before the other begins on some axis. Touching counts
    // as meeting: x from 0 to 10 and from 10 to 20 intersect, given a common y.
    constexpr bool intersects(const Rect& other) const {
        return minX() <= other.maxX() && other.minX() <= maxX() && minY() <= other.maxY() && other.minY() <= maxY();
    }
};

struct Vec3 {
    float x = 0;
    float y = 0;
    float z = 0;

    constexpr bool operator==(const Vec3&) const = default;
    constexpr Vec3 operator+(Vec3 other) const { return {x + other.x, y + other.y, z + other.z}; }
    constexpr Vec3 operator-(Vec3 other) const { return {x - other.x, y - other.y, z - other.z}; }
    constexpr Vec3 operator*(float factor) const { return {x * factor, y * factor, z * factor}; }
    float length() const { return std::sqrt(x * x + y * y + z * z); }
};

struct Vec4 {
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 0;

    constexpr bool operator==(const Vec4&) const = default;
};

/// An axis-aligned box.
struct Box {
    // A default box is the single point at the origin, not an empty box, so one that is to grow
    // around points must start from the first of them.
    Vec3 min;
    Vec3 max;
};

} // namespace engine
