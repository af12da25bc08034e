#pragma once

#include "engine/base/Geometry.h"

namespace engine {

struct Quaternion {
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 1;

    /// Turns about x, then y, then z; radians, counter-clockwise.
    static Quaternion fromEuler(Vec3 radians);

    Quaternion operator*(const Quaternion& other) const;
    constexpr Quaternion conjugate() const { return {-x, -y, -z, w}; }
};

/// A column-major 4 x 4 matrix, the identity at first; the translation lies in elements 12 to 14.
struct Mat4 {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    struct Parts {
        Vec3 scale;
        Quaternion rotation;
        Vec3 translation;
    };

    static Mat4 translation(Vec3 offset);
    static Mat4 scaling(Vec3 factors);
    static Mat4 rotation(const Quaternion& turn);
    static Mat4 orthographic(float left, float right, float bottom, float top, float near, float far);

    bool operator==(const Mat4&) const = default;
    Mat4 operator*(const Mat4& other) const;
    /// The identity when there is no inverse.
    Mat4 inverse() const;
    Parts decompose() const;

    Vec2 transformPoint(Vec2 p) const { return {m[0] * p.x + m[4] * p.y + m[12], m[1] * p.x + m[5] * p.y + m[13]}; }
    Vec3 transformPoint3D(Vec3 p) const {
        return {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
                m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
    }
    /// The upright rectangle round the transformed corners.
    Rect transformRect(const Rect& rect) const;
};

} // namespace engine
