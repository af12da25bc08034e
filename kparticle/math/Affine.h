#pragma once

#include "kparticle/math/Matrix3x3f.h"

// 4 x 4 matrices whose bottom row is (0, 0, 0, 1), and the boxes that they carry.
namespace KKP {

constexpr Vec3 translationOf(const Mat4& matrix) {
    return {matrix.m[12], matrix.m[13], matrix.m[14]};
}

Mat4 converterMatrix(const Matrix3x3f& basis, Vec3 translation = {});
void SetTR(Mat4& matrix, Vec3 translation, const Quaternion& rotation);
Mat4 MultiplyMatrices3x4(const Mat4& a, const Mat4& b);
/// False, and all zero, when the matrix is next to singular.
bool InvertMatrix4x4_General3D(const Mat4& matrix, Mat4& inverse);

/// The box that any point widens to itself.
inline constexpr Box kEmptyBox{{kInfinity, kInfinity, kInfinity}, {-kInfinity, -kInfinity, -kInfinity}};

constexpr void encapsulate(Box& box, Vec3 point) {
    box = {lowest(box.min, point), highest(box.max, point)};
}

/// Round the face at the lowest z from the lowest corner on, then round the other.
std::array<Vec3, 8> GetVertices(const Box& box);
/// The box round the transformed corners. It reaches back to 99999 from wherever it lies beyond that.
Box TransformAABBSlow(const Box& box, const Mat4& matrix);

} // namespace KKP
