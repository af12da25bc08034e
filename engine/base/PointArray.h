/*
 * Wraps a vector of points with reads that tolerate an index out of range. `last` and `at` share
 * the clamping, so neither needs a check for an empty path first.
 */
#pragma once

#include "engine/base/Geometry.h"

#include <algorithm>
#include <vector>

namespace engine {

/// The points of a path. Reading past the end gives the last point.
class PointArray {
public:
    PointArray() = default;
    PointArray(std::vector<Vec2> points) : _points(std::move(points)) {}
    PointArray(std::initializer_list<Vec2> points) : _points(points) {}

    void reserve(size_t capacity) { _points.reserve(capacity); }
    void append(Vec2 point) { _points.push_back(point); }
    void clear() { _points.clear(); }

    int count() const { return static_cast<int>(_points.size()); }
    bool empty() const { return _points.empty(); }
    // With three points, index 7 reads point 2 and index -1 reads point 0. An empty path gives a
    // default `Vec2`; it is asked first because clamping needs an upper bound of at least 0.
    Vec2 at(int index) const { return empty() ? Vec2() : _points[std::clamp(index, 0, count() - 1)]; }
    Vec2 last() const { return at(count() - 1); }
    PointArray reversed() const { return std::vector<Vec2>(_points.rbegin(), _points.rend()); }

    auto begin() const { return _points.begin(); }
    auto end() const { return _points.end(); }
    bool operator==(const PointArray&) const = default;

private:
    std::vector<Vec2> _points;
};

} // namespace engine
