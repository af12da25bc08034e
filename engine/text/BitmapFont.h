#pragma once

#include "engine/text/Font.h"

#include <map>
#include <memory>

namespace engine {

struct FieldLine;

/// A font of ready-made pictures, described by `info`, `common`, `page`, `char` and `kerning` lines.
class BitmapFont : public Font {
public:
    /// Null when no page can be loaded from the folder.
    static std::unique_ptr<BitmapFont> parse(std::string_view description, const std::string& folder);

    void shape(std::u32string_view paragraph, size_t begin, size_t end, bool rightToLeft,
               std::vector<Glyph>& glyphs) const override;
    std::vector<TextSprite> makeSprites(const TextLayout& layout, float density) const override;

private:
    /// In pixels of the page.
    struct Character {
        int page = 0;
        Rect rect;
        /// From the pen at the top of the line, y down.
        Vec2 offset;
        float advance = 0;
    };

    void read(const FieldLine& line, const std::string& folder);

    std::map<int, RefPtr<Texture>> _pages;
    std::map<char32_t, Character> _characters;
    std::map<std::pair<char32_t, char32_t>, float> _kerning;
};

} // namespace engine
