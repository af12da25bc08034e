#pragma once

#include <array>
#include <string>
#include <string_view>

namespace tools {

/// Red, green, blue and opacity, each 0 to 255.
using Rgba = std::array<int, 4>;

/// Reads "#rgb", "#rgba", "#rrggbb" or "#rrggbbaa".
Rgba toRgba(std::string_view text);

std::string colorText(const Rgba& color);

} // namespace tools
