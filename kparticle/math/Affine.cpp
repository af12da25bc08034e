/*
 * Builds, multiplies and inverts affine matrices and carries boxes through them. Matrices are
 * stored by columns, with the translation in elements 12 to 14, and converterMatrix puts them
 * together for the other functions.
 */
#include "kparticle/math/Affine.h"

namespace KKP {

Mat4 converterMatrix(const Matrix3x3f& basis, Vec3 translation) {
    const auto& [x, y, z] = basis;
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, translation.x, translation.y, translation.z, 1}};
}

void SetTR(Mat4& matrix, Vec3 translation, const Quaternion& rotation) {
    matrix = converterMatrix(QuaternionToMatrix(rotation), translation);
}

Mat4 MultiplyMatrices3x4(const Mat4& a, const Mat4& b) {
    return converterMatrix(Matrix3x3f(a) * Matrix3x3f(b), a.transformPoint3D(translationOf(b)));
}

bool InvertMatrix4x4_General3D(const Mat4& matrix, Mat4& inverse) {
    const Matrix3x3f basis = matrix;
    const double determinant = basis.GetDeterminant();
    // Rejects determinants below about 3.2e-13 in size: a uniform scale of 0.0001 (1e-12) still
    // passes, one of 0.00005 does not.
    if (determinant * determinant < 1e-25) {
        std::ranges::fill(inverse.m, 0.0f);
        return false;
    }
    const Matrix3x3f back = basis.GetAdjugate() *= static_cast<float>(1 / determinant);
    inverse = converterMatrix(back, back * translationOf(matrix) * -1);
    return true;
}

std::array<Vec3, 8> GetVertices(const Box& box) {
    const auto& [a, b] = box;
    return {
        {a, {b.x, a.y, a.z}, {b.x, b.y, a.z}, {a.x, b.y, a.z}, {a.x, a.y, b.z}, {b.x, a.y, b.z}, b, {a.x, b.y, b.z}}};
}

// Takes all eight corners, because a rotation can make any of them the outermost.
Box TransformAABBSlow(const Box& box, const Mat4& matrix) {
    constexpr Vec3 kFar{99999, 99999, 99999};
    Box result{kFar, kFar * -1};
    for (const Vec3 corner : GetVertices(box))
        encapsulate(result, matrix.transformPoint3D(corner));
    return result;
}

} // namespace KKP
