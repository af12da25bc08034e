/*
 * Converts colours between their "#" notation and four channel numbers; what `colorText` writes,
 * `toRgba` can read.
 */
#include "tools/source/Rgba.h"

#include "tools/source/SourceError.h"
#include "tools/source/Words.h"

#include <algorithm>

namespace tools {

Rgba toRgba(std::string_view text) {
    text = trim(text);
    // For an empty text this wraps round, but the missing "#" throws before it is used.
    const size_t count = text.size() - 1;
    if (!text.starts_with('#') || text.find_first_not_of("0123456789abcdefABCDEF", 1) != std::string_view::npos ||
        (count != 3 && count != 4 && count != 6 && count != 8))
        throw BadValue(inQuotes(text) + " is no colour such as #fc0, #ffcc00 or #ffcc0080");

    // A single digit is doubled by 0x11: "#fc0" gives 255, 204, 0, and opacity stays 255.
    const size_t width = count <= 4 ? 1 : 2;
    Rgba color{0, 0, 0, 255};
    for (size_t i = 0; i < count / width; ++i)
        color[i] = std::stoi(std::string(text.substr(1 + i * width, width)), nullptr, 16) * (width == 1 ? 0x11 : 1);
    return color;
}

std::string colorText(const Rgba& color) {
    constexpr std::string_view kDigits = "0123456789abcdef";
    std::string text = "#";
    for (size_t i = 0; i < (color[3] == 255 ? 3 : 4); ++i) {
        // Keeps the digit indexes within the table.
        const int channel = std::clamp(color[i], 0, 255);
        text += {kDigits[channel / 16], kDigits[channel % 16]};
    }
    return text;
}

} // namespace tools
