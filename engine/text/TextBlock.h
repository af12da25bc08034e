#pragma once

#include "engine/text/Font.h"
#include "engine/text/TextAlignment.h"

#include <span>

namespace engine {

/// The place that a text has to fit, in points. A side or a limit of 0 does not bind.
struct TextBox {
    Size dimensions;
    /// Shrinks the text without wrapping it.
    float maxWidth = 0;
    bool wrap = true;
    float lineSpacing = 0;
    TextHAlignment hAlignment = TextHAlignment::Left;
    TextVAlignment vAlignment = TextVAlignment::Top;
};

/// A text set into a box: shaped, wrapped, shrunk until it fits, and aligned.
class TextBlock {
public:
    TextBlock(std::string_view text, const Font& font, float fontSize, const TextBox& box);

    const TextLayout& getLayout() const { return _layout; }
    /// Its pictures at that many texture pixels to a point; they are kept until another density is asked for.
    std::span<TextSprite> getSprites(float density);

private:
    const Font& _font;
    TextLayout _layout;
    float _density = 0;
    std::vector<TextSprite> _sprites;
};

} // namespace engine
