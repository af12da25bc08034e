/*
 * Reads a font of ready-made pictures from its text description, turns text into glyphs and places
 * a textured quad for each glyph whose page is loaded. Parsing keeps character and kerning values
 * in page pixels; shaping divides advances by the font's own size, and makeSprites multiplies by
 * the layout's font size. The glyphs handed to makeSprites must come from this font's shape.
 */
#include "engine/text/BitmapFont.h"

#include "engine/render/TextureCache.h"
#include "engine/text/FieldLine.h"

namespace engine {

std::unique_ptr<BitmapFont> BitmapFont::parse(std::string_view description, const std::string& folder) {
    auto font = std::make_unique<BitmapFont>();
    for (const FieldLine& line : FieldLine::parse(description))
        font->read(line, folder);
    return font->_pages.empty() ? nullptr : std::move(font);
}

// The info line has to come before the common line, whose line height is divided by the size at
// once. Holding that size at 1 or more keeps the divisions valid.
void BitmapFont::read(const FieldLine& line, const std::string& folder) {
    const auto whole = [&](const char* key) { return int(line.number(key)); };

    if (line.tag == "info") {
        // Some tools write the size as a negative number.
        _metrics.ownSize = std::max(1.0f, std::abs(line.number("size")));
    } else if (line.tag == "common") {
        // The characters hang from the top of the line, which so serves as the baseline.
        _metrics.lineHeight = line.number("lineHeight") / _metrics.ownSize;
        _metrics.ascent = 0;
    } else if (line.tag == "page") {
        // A page that fails to load is left out, and makeSprites later skips the characters on it.
        if (Texture* page = TextureCache::getInstance()->addImage(folder + line.text("file")))
            _pages[whole("id")] = page;
    } else if (line.tag == "char") {
        _characters[whole("id")] = {whole("page"),
                                    {line.number("x"), line.number("y"), line.number("width"), line.number("height")},
                                    {line.number("xoffset"), line.number("yoffset")},
                                    line.number("xadvance")};
    } else if (line.tag == "kerning") {
        _kerning[{whole("first"), whole("second")}] = line.number("amount");
    }
}

void BitmapFont::shape(std::u32string_view paragraph, size_t begin, size_t end, bool,
                       std::vector<Glyph>& glyphs) const {
    for (size_t i = begin; i < end; ++i) {
        const auto character = _characters.find(paragraph[i]);
        // A character the font lacks yields no glyph and takes up no width.
        if (character == _characters.end())
            continue;
        // Kerning widens or narrows the advance of the first character of a pair. The last
        // character of the range gets none, even if the paragraph goes on.
        const auto kerning = i + 1 < end ? _kerning.find({paragraph[i], paragraph[i + 1]}) : _kerning.end();
        const float advance = character->second.advance + (kerning == _kerning.end() ? 0 : kerning->second);
        // With an own size of 32, an advance of 20 and kerning of -4 give 0.5. The cluster is the
        // index in the whole paragraph, not the distance from begin.
        glyphs.push_back({.id = paragraph[i], .cluster = uint32_t(i), .advance = advance / _metrics.ownSize});
    }
}

std::vector<TextSprite> BitmapFont::makeSprites(const TextLayout& layout, float) const {
    const float scale = layout.fontSize / _metrics.ownSize;
    std::vector<TextSprite> sprites;
    for (const Glyph& glyph : layout.glyphs) {
        // Throws for an unknown id, which shape does not produce.
        const Character& character = _characters.at(glyph.id);
        const auto page = _pages.find(character.page);
        if (page == _pages.end())
            continue;
        const Size size = character.rect.size;
        // The offset counts down from the top of the line but sprites are placed with y up. An
        // offset of (2, 6) and a height of 20 put the lower left corner at (2, -26) before
        // scaling.
        const Vec2 toCorner(character.offset.x, -character.offset.y - size.height);
        const Vec2 corner = glyph.position * layout.fontSize + toCorner * scale;

        TextSprite& sprite = sprites.emplace_back(TextSprite{page->second});
        sprite.quad.setRect({corner.x, corner.y, size.width * scale, size.height * scale});
        sprite.quad.setTexCorners(page->second->cornersOf(character.rect));
    }
    return sprites;
}

} // namespace engine
