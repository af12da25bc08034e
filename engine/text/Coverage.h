#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace engine {

/// How much of each pixel a shape covers, 0 to 255; row 0 is the bottom.
class Coverage {
public:
    Coverage(int width, int height) : _width(width), _height(height), _values(size_t(width) * height) {}

    int getWidth() const { return _width; }
    int getHeight() const { return _height; }
    /// 0 outside.
    uint8_t at(int x, int y) const {
        return x >= 0 && x < _width && y >= 0 && y < _height ? _values[size_t(y) * _width + x] : 0;
    }

    /// Adds to a stretch of a row, which must lie inside. Adding lets glyphs that touch join without a seam.
    void addSpan(int x, int y, int length, uint8_t value);
    /// Covers fully whatever lies within the radius of a shape of the same size; the edge is not smoothed.
    void coverAround(const Coverage& shape, int radius);
    /// Softens the shape so that it reaches twice the radius further.
    void blur(int radius);

private:
    int _width;
    int _height;
    std::vector<uint8_t> _values;
};

} // namespace engine
