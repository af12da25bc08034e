#pragma once

#include "engine/base/Color.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace engine {

/// A picture in memory: four bytes a pixel (r, g, b, a), colours premultiplied, row 0 at the top. Usable on any thread.
class Image {
public:
    /// Longer sides than this are refused, as graphics drivers do.
    static constexpr int kMaxSide = 8192;

    Image() = default;
    /// Transparent.
    Image(int width, int height);

    /// Decodes the bytes of a PNG, JPEG or WebP file and premultiplies the colours.
    bool initWithData(std::span<const uint8_t> bytes);
    /// The same for a file found through the search paths, or for the one that it hides when it is damaged.
    bool initWithFile(const std::string& file);
    bool savePng(const std::string& path) const;

    /// The full path of the file that it was read from; "" for any other picture.
    const std::string& getFile() const { return _file; }
    bool empty() const { return _bytes.empty(); }
    int getWidth() const { return _width; }
    int getHeight() const { return _height; }

    Color4B& at(int x, int y) { return pixels()[size_t(y) * _width + x]; }
    Color4B at(int x, int y) const { return pixels()[size_t(y) * _width + x]; }
    std::span<Color4B> pixels() { return {reinterpret_cast<Color4B*>(_bytes.data()), size_t(_width) * _height}; }
    std::span<const Color4B> pixels() const { return const_cast<Image*>(this)->pixels(); }

    void flipVertically();

private:
    int rowBytes() const { return _width * int(sizeof(Color4B)); }

    /// Bytes rather than colours, so that even an unoptimised build clears and copies them in one go.
    std::vector<uint8_t> _bytes;
    int _width = 0;
    int _height = 0;
    std::string _file;
};

} // namespace engine
