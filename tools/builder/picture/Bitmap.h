#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace tools {

/// Pixels from the top left.
struct Box {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
};

/// Premultiplied ARGB pixels, the top row first.
class Bitmap {
public:
    Bitmap(int width, int height);

    /// Throws BadValue for a text that is no SVG.
    static Bitmap fromSvg(const std::string& svg, int width, int height);
    static Bitmap fromBytes(const std::string& bytes, int width, int height);

    std::string bytes() const;
    std::string png() const;

    Box bounds() const { return {0, 0, _width, _height}; }

    /// The box round all that shows, and one clear pixel more, into which its edge can blend.
    Box visibleBounds() const;

    /// Copies a part of another bitmap to (x, y), and repeats its outermost pixels for `bleed` more all round.
    void paste(const Bitmap& source, const Box& part, int x, int y, int bleed);

private:
    int _width;
    int _height;
    std::vector<uint32_t> _pixels;
};

} // namespace tools
