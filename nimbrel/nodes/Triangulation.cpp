/*
 * Finds the direction of a polygon and cuts it into triangles. triangulate cuts off one corner
 * after another until three points are left, and firstEar picks a corner whose triangle holds no
 * other point. The tests expect counter-clockwise order, so callers reverse clockwise lists first.
 */
#include "nimbrel/nodes/Triangulation.h"

using namespace engine;

namespace nimbrel {
namespace {

std::array<Vec2, 3> cornerAt(std::span<const Vec2> polygon, size_t i) {
    // Adding count before subtracting keeps the unsigned index from wrapping below zero: for i = 0
    // of 4 points, the previous one is 3.
    const size_t count = polygon.size();
    return {polygon[(i + count - 1) % count], polygon[i], polygon[(i + 1) % count]};
}

bool isEar(std::span<const Vec2> polygon, size_t i) {
    const std::array<Vec2, 3> corner = cornerAt(polygon, i);
    const Vec2 a = corner[0], b = corner[1], c = corner[2];
    const auto intrudes = [&](Vec2 p) {
        // Points on an edge count as intruding, but copies of a corner do not, so repeated points
        // do not block an ear.
        return p != a && p != b && p != c && (a - p).cross(b - p) >= 0 && (b - p).cross(c - p) >= 0 &&
               (c - p).cross(a - p) >= 0;
    };
    return (b - a).cross(c - a) >= 0 && std::ranges::none_of(polygon, intrudes);
}

/// A polygon that crosses itself may have none; any corner then keeps the work going.
size_t firstEar(std::span<const Vec2> polygon) {
    for (size_t i = 0; i < polygon.size(); ++i) {
        if (isEar(polygon, i))
            return i;
    }
    return 0;
}

} // namespace

bool isClockwise(std::span<const Vec2> polygon) {
    float twiceTheArea = 0;
    for (size_t i = 0; i < polygon.size(); ++i) {
        const auto [previous, point, next] = cornerAt(polygon, i);
        // The counter-clockwise unit square gives 0 + 0 + 1 + 1 = 2, twice its area; the reverse
        // order gives -2.
        twiceTheArea += point.y * (previous.x - next.x);
    }
    return !(twiceTheArea > 0);
}

std::vector<Vec2> triangulate(std::vector<Vec2> polygon) {
    std::vector<Vec2> triangles;
    if (polygon.size() < 3)
        return triangles;
    // Each round removes one point and adds one triangle, so the loop ends: 5 points give 3
    // triangles.
    while (polygon.size() > 3) {
        const size_t ear = firstEar(polygon);
        std::ranges::copy(cornerAt(polygon, ear), std::back_inserter(triangles));
        polygon.erase(polygon.begin() + ear);
    }
    triangles.insert(triangles.end(), polygon.begin(), polygon.end());
    return triangles;
}

} // namespace nimbrel
