/*
 * Builds, multiplies, inverts and takes apart column-major transforms, with quaternions for the
 * turns. In a product, of matrices or quaternions alike, the right-hand factor acts on a point
 * first, and `fromEuler` and `orthographic` rely on that order. `decompose` goes the other way,
 * from a matrix to scale, turn and offset, and needs `rotationOf` for the turn.
 */
#include "engine/base/Mat4.h"

#include <algorithm>

namespace engine {
namespace {

// Takes the three columns of a pure rotation: unit length, at right angles, not mirrored. A
// quarter turn about z has x = (0, 1, 0), y = (-1, 0, 0) and trace 1, so s = 2.83 and both z and w
// come to 0.71.
Quaternion rotationOf(Vec3 x, Vec3 y, Vec3 z) {
    // Divide by the largest of the four components, so that no turn loses precision.
    if (const float trace = x.x + y.y + z.z; trace > 0) {
        const float s = 2 * std::sqrt(trace + 1);
        return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    }
    // Here w may be near zero and cannot be the divisor. A half turn about x has trace -1 and x.x
    // = 1, so s = 4 and the result is (1, 0, 0, 0).
    if (x.x > y.y && x.x > z.z) {
        const float s = 2 * std::sqrt(1 + x.x - y.y - z.z);
        return {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    }
    if (y.y > z.z) {
        const float s = 2 * std::sqrt(1 + y.y - x.x - z.z);
        return {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
    }
    const float s = 2 * std::sqrt(1 + z.z - x.x - y.y);
    return {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
}

} // namespace

Quaternion Quaternion::fromEuler(Vec3 radians) {
    // A quaternion holds the sine and cosine of half the angle.
    const Vec3 half = radians * 0.5f;
    return Quaternion{0, 0, std::sin(half.z), std::cos(half.z)} * Quaternion{0, std::sin(half.y), 0, std::cos(half.y)} *
           Quaternion{std::sin(half.x), 0, 0, std::cos(half.x)};
}

Quaternion Quaternion::operator*(const Quaternion& q) const {
    return {w * q.x + x * q.w + y * q.z - z * q.y, w * q.y - x * q.z + y * q.w + z * q.x,
            w * q.z + x * q.y - y * q.x + z * q.w, w * q.w - x * q.x - y * q.y - z * q.z};
}

Mat4 Mat4::translation(Vec3 offset) {
    return {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, offset.x, offset.y, offset.z, 1}};
}

Mat4 Mat4::scaling(Vec3 factors) {
    return {{factors.x, 0, 0, 0, 0, factors.y, 0, 0, 0, 0, factors.z, 0, 0, 0, 0, 1}};
}

// Expects a quaternion of unit length; with another length the matrix would also scale or skew.
Mat4 Mat4::rotation(const Quaternion& turn) {
    const auto [x, y, z, w] = turn;
    return {{1 - 2 * (y * y + z * z), 2 * (x * y + w * z), 2 * (x * z - w * y), 0, //
             2 * (x * y - w * z), 1 - 2 * (x * x + z * z), 2 * (y * z + w * x), 0, //
             2 * (x * z + w * y), 2 * (y * z - w * x), 1 - 2 * (x * x + y * y), 0, //
             0, 0, 0, 1}};
}

// Moves the middle of the box to the origin, then scales each side to -1..1. With left 0 and right
// 800, x = 800 becomes 400 and then 1; z = -near becomes -1 and z = -far becomes 1. Opposite sides
// must differ, as their distance is a divisor.
Mat4 Mat4::orthographic(float left, float right, float bottom, float top, float near, float far) {
    return scaling({2 / (right - left), 2 / (top - bottom), -2 / (far - near)}) *
           translation({-(left + right) / 2, -(bottom + top) / 2, (near + far) / 2});
}

Mat4 Mat4::operator*(const Mat4& other) const {
    Mat4 product;
    for (int column = 0; column < 16; column += 4)
        for (int row = 0; row < 4; ++row)
            product.m[column + row] = m[row] * other.m[column] + m[4 + row] * other.m[column + 1] +
                                      m[8 + row] * other.m[column + 2] + m[12 + row] * other.m[column + 3];
    return product;
}

Mat4 Mat4::inverse() const {
    // Gauss-Jordan elimination in double, so that a point survives the way into a node's space and back.
    double rows[4][8] = {};
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column)
            rows[row][column] = m[column * 4 + row];
        // The right half starts as the identity and has become the inverse once the left half is
        // reduced to the identity.
        rows[row][4 + row] = 1;
    }
    for (int pivot = 0; pivot < 4; ++pivot) {
        const auto smaller = [pivot](const double* a, const double* b) {
            return std::abs(a[pivot]) < std::abs(b[pivot]);
        };
        // Brings up the row with the largest entry in this column, which avoids a zero divisor
        // where another row can serve and keeps rounding errors small.
        std::swap(rows[pivot], *std::max_element(rows + pivot, rows + 4, smaller));
        const double divisor = rows[pivot][pivot];
        // Even the largest entry is zero, as after scaling by 0 on an axis, so there is no
        // inverse.
        if (divisor == 0)
            return {};
        for (double& value : rows[pivot])
            value /= divisor;
        // Clears this column in the other rows. The factor is a copy because the inner loop
        // overwrites the entry it came from.
        for (int row = 0; row < 4; ++row)
            if (const double factor = rows[row][pivot]; row != pivot && factor != 0)
                for (int column = 0; column < 8; ++column)
                    rows[row][column] -= factor * rows[pivot][column];
    }
    Mat4 result;
    // Back to column-major: element 13 is row 1, column 3, read from `rows[1][7]`.
    for (int i = 0; i < 16; ++i)
        result.m[i] = static_cast<float>(rows[i % 4][4 + i / 4]);
    return result;
}

Mat4::Parts Mat4::decompose() const {
    const Vec3 x{m[0], m[1], m[2]};
    const Vec3 y{m[4], m[5], m[6]};
    const Vec3 z{m[8], m[9], m[10]};
    const float determinant =
        x.x * (y.y * z.z - y.z * z.y) - y.x * (x.y * z.z - x.z * z.y) + z.x * (x.y * y.z - x.z * y.y);
    // Lengths cannot show a mirroring, so a negative determinant is put on z, which leaves
    // `rotationOf` a proper turn. Scaling by (-1, 1, 1) comes back as scale (1, 1, -1) with a half
    // turn about y.
    const Vec3 scale{x.length(), y.length(), determinant < 0 ? -z.length() : z.length()};
    // With determinant 0 an axis may have no length to divide by, so the turn stays the identity.
    const Quaternion turn =
        determinant == 0 ? Quaternion{} : rotationOf(x * (1 / scale.x), y * (1 / scale.y), z * (1 / scale.z));
    return {scale, turn, {m[12], m[13], m[14]}};
}

Rect Mat4::transformRect(const Rect& rect) const {
    // Any corner may end up outermost: a quarter turn takes a 10 by 20 rectangle at the origin to
    // x from -20 to 0 and y from 0 to 10.
    const Vec2 a = transformPoint({rect.minX(), rect.minY()});
    const Vec2 b = transformPoint({rect.maxX(), rect.minY()});
    const Vec2 c = transformPoint({rect.minX(), rect.maxY()});
    const Vec2 d = transformPoint({rect.maxX(), rect.maxY()});
    const auto [left, right] = std::minmax({a.x, b.x, c.x, d.x});
    const auto [bottom, top] = std::minmax({a.y, b.y, c.y, d.y});
    return {left, bottom, right - left, top - bottom};
}

} // namespace engine
