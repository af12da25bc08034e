#pragma once

#include "kparticle/math/Vectors.h"

#include <array>

namespace KKP {

/// A rotation, scale or shear as three columns, the identity at first. Angles are radians, counter-clockwise.
struct Matrix3x3f {
    static const Matrix3x3f identity;
    static const Matrix3x3f zero;

    Vec3 x = kUnitX;
    Vec3 y = kUnitY;
    Vec3 z = kUnitZ;

    constexpr Matrix3x3f() = default;
    constexpr Matrix3x3f(Vec3 first, Vec3 second, Vec3 third) : x(first), y(second), z(third) {}
    /// The part without the translation.
    constexpr Matrix3x3f(const Mat4& whole)
        : x{whole.m[0], whole.m[1], whole.m[2]}, y{whole.m[4], whole.m[5], whole.m[6]}, z{whole.m[8], whole.m[9],
                                                                                          whole.m[10]} {}

    constexpr bool operator==(const Matrix3x3f&) const = default;
    constexpr Vec3 operator*(Vec3 v) const { return x * v.x + y * v.y + z * v.z; }
    constexpr Matrix3x3f operator*(const Matrix3x3f& b) const { return {*this * b.x, *this * b.y, *this * b.z}; }
    Matrix3x3f& operator*=(const Matrix3x3f& other) { return *this = *this * other; }
    Matrix3x3f& operator*=(float factor) { return Scale({factor, factor, factor}); }

    Matrix3x3f& SetIdentity() { return *this = identity; }
    Matrix3x3f& SetOrthoNormalBasis(Vec3 first, Vec3 second, Vec3 third) { return *this = {first, second, third}; }
    /// These two take unit vectors.
    Matrix3x3f& SetAxisAngle(Vec3 axis, float angle);
    Matrix3x3f& SetFromToRotation(Vec3 from, Vec3 to);

    /// Multiplies each column by its factor.
    Matrix3x3f& Scale(Vec3 factors) { return *this = {x * factors.x, y * factors.y, z * factors.z}; }
    Matrix3x3f& Transpose() { return *this = {{x.x, y.x, z.x}, {x.y, y.y, z.y}, {x.z, y.z, z.z}}; }
    float GetDeterminant() const { return dot(x, cross(y, z)); }
    /// The inverse times the determinant.
    Matrix3x3f GetAdjugate() const { return Matrix3x3f(cross(y, z), cross(z, x), cross(x, y)).Transpose(); }
    /// False, and all zero, when the matrix is next to singular.
    bool Invert();

    // For callers outside this repository.
    Matrix3x3f& SetZero() { return *this = zero; }
    Matrix3x3f& SetOrthoNormalBasisInverse(Vec3 first, Vec3 second, Vec3 third);
    Matrix3x3f& SetScale(Vec3 factors) { return SetIdentity().Scale(factors); }
    /// No element is further from that of the identity than the threshold.
    bool IsIdentity(float threshold) const;
    /// As `Invert`.
    bool InvertTranspose();
};

inline constexpr Matrix3x3f Matrix3x3f::identity{};
inline constexpr Matrix3x3f Matrix3x3f::zero{{}, {}, {}};

inline Matrix3x3f QuaternionToMatrix(const Quaternion& turn) {
    return Mat4::rotation(turn);
}

/// The rotations of `SetAxisAngle` and `SetFromToRotation` on plain arrays: column by column, and by [row][column].
void GetRotMatrixNormVec(float (&matrix)[9], const float (&axis)[3], float angle);
void fromToRotation(const float (&from)[3], const float (&to)[3], float (&matrix)[3][3]);

/// Turns about z, then x, then y.
Matrix3x3f EulerToMatrix(Vec3 euler);
/// Angles from 0 to 2 pi. False in the gimbal lock, where z is taken as 0.
bool MatrixToEuler(const Matrix3x3f& matrix, Vec3& euler);

/// The basis whose z axis is `forward`. False when the two vectors span no plane.
bool LookRotationToMatrix(Vec3 forward, Vec3 up, Matrix3x3f& basis);

/// Gram-Schmidt; a vector that vanishes is replaced by one that completes the basis.
void OrthoNormalize(Vec3& u, Vec3& v, Vec3& w);
inline void OrthoNormalize(Matrix3x3f& matrix) {
    OrthoNormalize(matrix.x, matrix.y, matrix.z);
}

} // namespace KKP
