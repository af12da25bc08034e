#pragma once

#include "engine/text/Font.h"
#include "engine/text/FontStyle.h"

#include <memory>

namespace engine {

class Coverage;
class FontFace;

/// Scalable faces in a style. A whole text is painted into one texture, so that outlines and shadows of neighbouring
/// glyphs merge, at whatever density the screen asks for.
class OutlineFont : public Font {
public:
    /// Null when none of the style's faces can be loaded.
    static std::unique_ptr<OutlineFont> open(FontStyle style);

    void shape(std::u32string_view paragraph, size_t begin, size_t end, bool rightToLeft,
               std::vector<Glyph>& glyphs) const override;
    std::vector<TextSprite> makeSprites(const TextLayout& layout, float density) const override;

private:
    /// The pixels on which a text is painted.
    struct Canvas {
        /// Its bottom left in the layout, in em.
        Vec2 origin;
        /// Pixels to an em.
        float em = 0;
        int width = 0;
        int height = 0;
    };

    uint32_t chooseFace(char32_t character, const std::string& language) const;
    Rect paintedBox(const TextLayout& layout) const;
    Coverage cover(const TextLayout& layout, const Canvas& canvas, float grow) const;
    Image paint(const TextLayout& layout, const Canvas& canvas) const;

    FontStyle _style;
    /// One for each face of the style.
    std::vector<const FontFace*> _faces;
};

} // namespace engine
