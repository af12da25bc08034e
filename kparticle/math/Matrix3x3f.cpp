/*
 * Builds rotations from an axis and angle, from two directions or from Euler angles, and takes
 * matrices apart again. The rotations about an axis share one helper, which computes the images of
 * the three unit vectors and uses them as columns. Products apply their rightmost factor first,
 * and the Euler conversions depend on that order in both directions. Degenerate input, such as
 * parallel vectors or a vanishing determinant, is caught by small absolute thresholds.
 */
#include "kparticle/math/Matrix3x3f.h"

#include <bit>
#include <cstring>

namespace KKP {
namespace {

constexpr float kNegligible = 1e-5f;

/// diagonal * I + weight * v v^T + the cross product with `skew`: the form of every rotation about v.
Matrix3x3f rotationAbout(Vec3 v, float diagonal, float weight, Vec3 skew) {
    const auto image = [&](Vec3 axis) { return axis * diagonal + v * (weight * dot(v, axis)) + cross(skew, axis); };
    return {image(kUnitX), image(kUnitY), image(kUnitZ)};
}

float wrapped(float angle) {
    constexpr float kSlack = 0.0001f;
    // The slack leaves an angle such as -0.00005 alone, which would otherwise jump to almost a
    // full turn.
    return angle < -kSlack ? angle + kTwoPi : angle > kTwoPi - kSlack ? angle - kTwoPi : angle;
}

Vec3 normalizedOr(Vec3 v, Vec3 fallback) {
    return v.length() <= kNegligible ? fallback : normalized(v);
}

} // namespace

Matrix3x3f& Matrix3x3f::SetOrthoNormalBasisInverse(Vec3 first, Vec3 second, Vec3 third) {
    // Transposing inverts only if the three vectors are orthonormal.
    return SetOrthoNormalBasis(first, second, third).Transpose();
}

Matrix3x3f& Matrix3x3f::SetAxisAngle(Vec3 axis, float angle) {
    return *this = rotationAbout(axis, std::cos(angle), 1 - std::cos(angle), axis * std::sin(angle));
}

Matrix3x3f& Matrix3x3f::SetFromToRotation(Vec3 from, Vec3 to) {
    constexpr float kParallel = 0.999999f;
    const float cosine = dot(from, to);
    if (cosine > kParallel)
        return SetIdentity();
    // Opposite vectors have no cross product to turn about, so this makes a half turn, 2 v v^T -
    // I, about a unit vector perpendicular to `from`. The choice of `across` avoids the candidate
    // that vanishes when `from` lies along x.
    if (cosine < -kParallel) {
        const bool nearXAxis = from.y * from.y + from.z * from.z < 1e-6f;
        const Vec3 across = normalized(nearXAxis ? Vec3{-from.z, 0, from.x} : Vec3{0, from.z, -from.y});
        return *this = rotationAbout(cross(across, from), -1, 2, {});
    }
    const Vec3 axis = cross(from, to);
    // The axis has the sine as its length: the skew part needs just that, while v v^T has to be
    // divided by its square.
    return *this = rotationAbout(axis, cosine, (1 - cosine) / dot(axis, axis), axis);
}

bool Matrix3x3f::IsIdentity(float threshold) const {
    using Elements = std::array<float, 9>;
    return std::ranges::equal(std::bit_cast<Elements>(*this), std::bit_cast<Elements>(identity),
                              [threshold](float a, float b) { return std::abs(a - b) <= threshold; });
}

bool Matrix3x3f::Invert() {
    const float determinant = GetDeterminant();
    // The limit is absolute, so size counts too: a uniform scale of 0.02 has the determinant
    // 0.000008 and ends up as zero.
    const bool regular = std::abs(determinant) > kNegligible;
    *this = regular ? GetAdjugate() *= 1 / determinant : zero;
    return regular;
}

bool Matrix3x3f::InvertTranspose() {
    const bool regular = Invert();
    Transpose();
    return regular;
}

void GetRotMatrixNormVec(float (&matrix)[9], const float (&axis)[3], float angle) {
    const Matrix3x3f columns = Matrix3x3f().SetAxisAngle(std::bit_cast<Vec3>(axis), angle);
    std::memcpy(matrix, &columns, sizeof matrix);
}

void fromToRotation(const float (&from)[3], const float (&to)[3], float (&matrix)[3][3]) {
    // The columns lie one after another in memory, so the transposed matrix is copied out row by
    // row.
    const Matrix3x3f rows =
        Matrix3x3f().SetFromToRotation(std::bit_cast<Vec3>(from), std::bit_cast<Vec3>(to)).Transpose();
    std::memcpy(matrix, &rows, sizeof matrix);
}

Matrix3x3f EulerToMatrix(Vec3 euler) {
    return Matrix3x3f().SetAxisAngle(kUnitY, euler.y) * Matrix3x3f().SetAxisAngle(kUnitX, euler.x) *
           Matrix3x3f().SetAxisAngle(kUnitZ, euler.z);
}

bool MatrixToEuler(const Matrix3x3f& matrix, Vec3& euler) {
    // In the product of `EulerToMatrix` this element is -sin(x). The asin keeps cos(x) from being
    // negative, so the atan2 calls below see the right signs.
    const float sine = -matrix.z.y;
    if (std::abs(sine) < 0.999f) {
        euler = {wrapped(std::asin(sine)), wrapped(std::atan2(matrix.z.x, matrix.z.z)),
                 wrapped(std::atan2(matrix.x.y, matrix.y.y))};
        return true;
    }
    // Here y and z turn about nearly the same axis, and only their difference or sum can be told.
    // For x = 90, y = 50 and z = 20 degrees the result is y = 30 and z = 0.
    euler = {kTwoPi * (sine > 0 ? 0.25f : 0.75f), wrapped(std::atan2(sine > 0 ? matrix.y.x : -matrix.y.x, matrix.x.x)),
             0};
    return false;
}

bool LookRotationToMatrix(Vec3 forward, Vec3 up, Matrix3x3f& basis) {
    const Vec3 z = normalized(forward);
    const Vec3 side = cross(up, z);
    if (forward.length() < kNegligible || side.length() < kNegligible) {
        basis.SetIdentity();
        return false;
    }
    const Vec3 x = normalized(side);
    const Vec3 y = cross(z, x);
    // Negated to catch NaN as well. Unlike the failure above, this one leaves `basis` as it was.
    if (!(std::abs(dot(y, y) - 1) < 1e-6f))
        return false;
    basis.SetOrthoNormalBasis(x, y, z);
    return true;
}

void OrthoNormalize(Vec3& u, Vec3& v, Vec3& w) {
    u = normalizedOr(u, kUnitX);
    // Perpendicular to u, from whichever pair of components cannot both be near 0, so that it can
    // be normalized.
    const Vec3 across = std::abs(u.z) <= 0.70710677f ? Vec3{-u.y, u.x, 0} : Vec3{0, -u.z, u.y};
    v = normalizedOr(v - u * dot(u, v), normalized(across));
    w = normalizedOr(w - u * dot(u, w) - v * dot(v, w), cross(u, v));
}

} // namespace KKP
