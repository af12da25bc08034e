#pragma once

#include "engine/base/Color.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace engine {

/// A picture in memory: four bytes a pixel (r, g, b, a), row 0 at the top. Usable on any thread.
class Image {
public:
    /// Longer sides than this are refused, as graphics drivers do.
    static constexpr int MaxSide = 8192;

    Image() = default;
    /// A transparent picture whose colours count as premultiplied.
    Image(int width, int height);

    /// Decodes the bytes of a PNG, JPEG or WebP file and premultiplies the colours.
    bool initWithData(std::span<const uint8_t> bytes);
    /// The same for a file found through the search paths; says in the log why it failed.
    bool initWithFile(const std::string& file);
    bool savePng(const std::string& path) const;

    bool empty() const { return _pixels.empty(); }
    int getWidth() const { return _width; }
    int getHeight() const { return _height; }
    bool hasPremultipliedAlpha() const { return _premultiplied; }

    Color4B& at(int x, int y) { return _pixels[size_t(y) * _width + x]; }
    Color4B at(int x, int y) const { return _pixels[size_t(y) * _width + x]; }
    std::span<Color4B> pixels() { return _pixels; }
    std::span<const Color4B> pixels() const { return _pixels; }

    void flipVertically();

private:
    std::vector<Color4B> _pixels;
    int _width = 0;
    int _height = 0;
    bool _premultiplied = true;
};

} // namespace engine
