#pragma once

#include "tools/source/Element.h"

namespace tools {

/// The longest side of a picture or sheet that every device can hold as a texture.
inline constexpr int kLongestSide = 4096;

/// A picture as plain SVG that needs nothing else.
struct Svg {
    std::string text;
    int width;
    int height;
};

/// Writes out the short forms of an expanded `<svg>` and adds the definitions that it uses from the `<defs>` among
/// `shared`, the first of an id winning.
Svg completeSvg(Element picture, const std::vector<const Element*>& shared);

} // namespace tools
