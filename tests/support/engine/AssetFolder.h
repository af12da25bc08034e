#pragma once

#include "engine/render/Image.h"

#include <string>
#include <string_view>

namespace support {

/// An empty folder that is first on the search paths while it lives.
class AssetFolder {
public:
    AssetFolder();
    ~AssetFolder();

    void write(const std::string& name, std::string_view contents) const;
    void write(const std::string& name, const engine::Image& picture) const;
    /// Provides "fonts/default.font" from Debian's Noto packages, with faces for every script in use.
    void addSystemFont() const;

private:
    std::string _path;
};

/// A picture from rows of letters, the top row first: r, g, b, w for white, anything else transparent. Each letter
/// becomes a square of that many pixels.
engine::Image pictureOf(std::initializer_list<std::string_view> rows, int pixelsALetter = 10);

} // namespace support
