#pragma once

#include "engine/render/Texture.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// A shaped glyph. Lengths are in em, the font size.
struct Glyph {
    uint32_t id = 0;
    /// Which of the font's faces has it.
    uint32_t face = 0;
    /// The first of the characters that it stands for.
    uint32_t cluster = 0;
    float advance = 0;
    /// From the pen; in a TextLayout, from the bottom left of the text's box.
    Vec2 position;
};

/// A text ready to be drawn.
struct TextLayout {
    /// Points to an em.
    float fontSize = 0;
    std::vector<Glyph> glyphs;
    /// The height of each line in em, the top one first.
    std::vector<float> baselines;
    /// In points.
    Size size;
};

/// A piece of a drawn text, in the label's space.
struct TextSprite {
    RefPtr<Texture> texture;
    Quad quad;
};

/// Turns characters into glyphs and glyphs into pictures. Fonts are loaded once and live as long as the process.
class Font {
public:
    struct Metrics {
        /// The size that the file was made for, in points.
        float ownSize = 12;
        /// In em.
        float lineHeight = 1;
        /// From the top of a line down to its baseline, in em.
        float ascent = 1;
    };

    virtual ~Font() = default;

    /// The font of a ".font", ".fnt" or outline-font file; null, with a line in the log, when it cannot be read.
    static const Font* load(const std::string& file);
    /// Null when the application ships none.
    static const Font* system();

    const Metrics& getMetrics() const { return _metrics; }

    /// Appends the glyphs of paragraph[begin, end), a stretch of one direction. Those of one cluster come from left to
    /// right.
    virtual void shape(std::u32string_view paragraph, size_t begin, size_t end, bool rightToLeft,
                       std::vector<Glyph>& glyphs) const = 0;
    /// `density` is the wanted number of texture pixels to a point.
    virtual std::vector<TextSprite> makeSprites(const TextLayout& layout, float density) const = 0;

protected:
    Metrics _metrics;
};

} // namespace engine
