#pragma once

#include "engine/base/Bytes.h"
#include "engine/text/Font.h"

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

class Coverage;

/// One outline-font file: HarfBuzz shapes with it, FreeType draws it. Loaded once and kept for the life of the process.
class FontFace {
public:
    /// Null, with a line in the log, when the file is missing or no outline font.
    static const FontFace* load(const std::string& file);

    bool has(char32_t character) const;
    /// Appends the glyphs of paragraph[begin, end), a stretch of one script and direction, from left to right.
    void shape(std::u32string_view paragraph, size_t begin, size_t end, bool rightToLeft,
               std::vector<Glyph>& glyphs) const;
    /// Around the glyph's ink, in em from its origin.
    Rect inkBox(uint32_t glyph) const;
    /// Adds a glyph with `em` pixels to the em, its origin at a pixel position, fattened by `grow` pixels.
    void draw(uint32_t glyph, float em, Vec2 origin, float grow, Coverage& coverage) const;

private:
    bool open(Bytes file);

    Bytes _file;
    FT_FaceRec_* _outlines = nullptr;
    hb_font_t* _shaper = nullptr;
    float _unitsPerEm = 1;
};

} // namespace engine
