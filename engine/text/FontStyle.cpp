/*
 * Builds the look of an outline font from the lines of a style file. The size is settled first,
 * wherever its line stands, because the lengths of the effects are divided by it. Then the lines
 * are taken in file order: faces are collected in the order in which they will be asked, and the
 * others set the effects, a later line replacing an earlier one of its kind.
 */
#include "engine/text/FontStyle.h"

#include "engine/base/Log.h"
#include "engine/text/FieldLine.h"

#include <charconv>
#include <stdexcept>

namespace engine {
namespace {

// For a shadow line without a readable colour; a style without such a line keeps its fully
// transparent shadow.
constexpr Color4B kDefaultShadowColor{0, 0, 0, 128};

/// "rrggbb" or "rrggbbaa", with or without "#".
Color4B readColor(const FieldLine& line, const char* key, Color4B fallback) {
    std::string digits = line.text(key);
    std::erase(digits, '#');
    // Six digits mean an opaque colour: "ffe080" becomes "ffe080ff", which is 255, 224, 128, 255.
    if (digits.size() == 6)
        digits += "ff";
    uint32_t rgba = 0;
    const char* end = digits.data() + digits.size();
    if (digits.size() != 8 || std::from_chars(digits.data(), end, rgba, 16).ptr != end)
        return fallback;
    return {uint8_t(rgba >> 24), uint8_t(rgba >> 16), uint8_t(rgba >> 8), uint8_t(rgba)};
}

void readEffect(const FieldLine& line, FontStyle& style) {
    // From points to em, at most one em either way: 3 points at size 36 are about 0.083. A missing
    // field counts as 0.
    const auto offset = [&](const char* key) { return std::clamp(line.number(key) / style.size, -1.0f, 1.0f); };
    const auto length = [&](const char* key) { return std::max(0.0f, offset(key)); };

    if (line.tag == "info") {
        style.lineHeight = line.number("lineHeight", style.lineHeight);
        style.tracking = offset("tracking");
    } else if (line.tag == "fill") {
        style.topColor = readColor(line, "color", style.topColor);
        // Read after the top colour, which it falls back to, so that a single colour fills evenly.
        style.bottomColor = readColor(line, "bottom", style.topColor);
        style.grow = length("grow");
    } else if (line.tag == "outline") {
        style.outlineWidth = length("width");
        style.outlineColor = readColor(line, "color", style.outlineColor);
    } else if (line.tag == "shadow") {
        style.shadowOffset = {offset("x"), offset("y")};
        style.shadowBlur = length("blur");
        style.shadowColor = readColor(line, "color", kDefaultShadowColor);
    } else {
        log::warn("A font style has the line \"%s\"; known are info, face, fill, outline, shadow", line.tag.c_str());
    }
}

} // namespace

FontStyle FontStyle::parse(std::string_view text, const std::string& folder) {
    const std::vector<FieldLine> lines = FieldLine::parse(text);
    if (lines.empty())
        throw std::invalid_argument("the font style is empty");
    FontStyle style;
    // Only the first info line sets the size. The minimum of 1 keeps the divisions by it harmless.
    if (const auto info = std::ranges::find(lines, "info", &FieldLine::tag); info != lines.end())
        style.size = std::max(1.0f, info->number("size", style.size));

    for (const FieldLine& line : lines) {
        if (line.tag == "face")
            style.faces.push_back({folder + line.text("file"), line.text("language")});
        else
            readEffect(line, style);
    }
    return style;
}

} // namespace engine
