#pragma once

#include "engine/text/Font.h"

#include <span>

namespace engine {

/// A shaped text without line feeds, which can be broken into lines at any width. Lengths are in em.
class Paragraph {
public:
    /// The characters [begin, end), without the blanks at the break.
    struct Line {
        size_t begin = 0;
        size_t end = 0;
        float width = 0;
    };

    /// One paragraph for each line of a UTF-8 text.
    static std::vector<Paragraph> split(std::string_view text, const Font& font);

    Paragraph(std::u32string text, const Font& font);

    /// At least one line. A word wider than the width sticks out, unless words may be broken.
    std::vector<Line> breakLines(float width, bool breakWords) const;
    /// Appends the glyphs of a line from left to right, starting at the pen.
    void place(const Line& line, Vec2 pen, std::vector<Glyph>& placed) const;

private:
    std::span<const Glyph> glyphsOf(size_t character) const;
    Line lineOf(size_t begin, size_t end) const;
    std::vector<size_t> visualOrder(const Line& line) const;

    std::u32string _text;
    /// The bidirectional level of each character; odd ones run from right to left.
    std::vector<signed char> _levels;
    /// By cluster.
    std::vector<Glyph> _glyphs;
    /// The width of the text before each character, and of all of it.
    std::vector<float> _widthBefore;
};

} // namespace engine
