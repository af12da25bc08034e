/*
 * Works on a grid of 8-bit coverage values: it adds spans, thickens a shape for an outline and
 * softens the result. Values are stored row by row without padding. The shape given to coverAround
 * must have the same width and height as the target, because its rows are addressed with the
 * target's size.
 */
#include "engine/text/Coverage.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

/// Writes the running mean of each row as a column, so that two calls blur both ways and turn the picture back.
void blurRowsTransposed(const uint8_t* source, uint8_t* target, int width, int height, int radius) {
    // Starting at -radius fills the sum before the first pixel is written. Pixels beyond the row
    // count as zero while the divisor stays the same, so edges fade: with radius 1, the row 0 0 90
    // 0 0 becomes 0 30 30 30 0.
    const int window = 2 * radius + 1;
    for (int y = 0; y < height; ++y) {
        const uint8_t* row = source + size_t(y) * width;
        int sum = 0;
        for (int x = -radius; x < width; ++x) {
            sum += x + radius < width ? row[x + radius] : 0;
            sum -= x > radius ? row[x - radius - 1] : 0;
            if (x >= 0)
                target[size_t(x) * height + y] = uint8_t(sum / window);
        }
    }
}

} // namespace

// Overlapping spans add up and stop at 255. The span must lie within the row, as nothing is
// clipped here.
void Coverage::addSpan(int x, int y, int length, uint8_t value) {
    uint8_t* pixel = &_values[size_t(y) * _width + x];
    for (const uint8_t* end = pixel + length; pixel != end; ++pixel)
        *pixel = uint8_t(std::min(255, *pixel + value));
}

void Coverage::coverAround(const Coverage& shape, int radius) {
    const auto isInside = [](uint8_t value) { return value > 127; };
    for (int y = 0; y < _height; ++y) {
        const uint8_t* row = &shape._values[size_t(y) * _width];
        const uint8_t* end = row;
        // Takes whole runs of inside pixels instead of single ones, each search starting where the
        // last run ended.
        for (const uint8_t* begin; (begin = std::find_if(end, row + _width, isInside)) != row + _width;) {
            end = std::find_if_not(begin, row + _width, isInside);
            for (int dy = std::max(-radius, -y); dy <= std::min(radius, _height - 1 - y); ++dy) {
                // The half width of a disc at this height: radius 5 and dy 3 give 4, so a run from
                // 10 up to but not including 14 covers 6 up to 18, clipped to the row.
                const int reach = int(std::sqrt(radius * radius - dy * dy));
                uint8_t* target = &_values[size_t(y + dy) * _width];
                std::fill(target + std::max(0, int(begin - row) - reach),
                          target + std::min(_width, int(end - row) + reach), uint8_t(255));
            }
        }
    }
}

void Coverage::blur(int radius) {
    if (radius < 1)
        return;
    // Two box filters in a row are close enough to a Gaussian one.
    std::vector<uint8_t> turned(_values.size());
    for (int pass = 0; pass < 2; ++pass) {
        blurRowsTransposed(_values.data(), turned.data(), _width, _height, radius);
        // Width and height change places because the first call left the picture transposed; this
        // call turns it back.
        blurRowsTransposed(turned.data(), _values.data(), _height, _width, radius);
    }
}

} // namespace engine
