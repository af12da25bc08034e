/*
 * Turns characters into positioned glyphs, and a finished layout into one painted sprite. `shape`
 * cuts text into runs of one face and script, lets the face place the glyphs and marks each with
 * its face index, by which the later steps find its ink. `makeSprites` measures that ink, sizes a
 * canvas and hands the texture a painter; `paint` then stacks shadow, outline and fill. Style and
 * glyph lengths stay in em until a canvas turns them into pixels.
 */
#include "engine/text/OutlineFont.h"

#include "engine/text/Coverage.h"
#include "engine/text/FontFace.h"
#include "engine/text/Localization.h"

#include <hb.h>

#include <limits>

namespace engine {
namespace {

/// In em. Capitals and digits of this height stand in the middle of their line, whichever face they come from.
constexpr float kCapitalHeight = 0.72f;
constexpr float kLongestTextureSide = 4000;
/// Transparent pixels around the ink, so that filtering fades it out rather than cutting it.
constexpr int kMargin = 2;

hb_script_t scriptOf(char32_t character) {
    return hb_unicode_script(hb_unicode_funcs_get_default(), character);
}

/// Scripts whose letters join would be torn apart by tracking.
bool takesTracking(hb_script_t script) {
    return script != HB_SCRIPT_ARABIC && script != HB_SCRIPT_DEVANAGARI && script != HB_SCRIPT_THAI;
}

/// 0 at the baseline of the nearest line, 1 at the top of its capitals.
float heightInLine(float y, const std::vector<float>& baselines) {
    const auto distance = [&](float baseline) { return std::abs(baseline + kCapitalHeight / 2 - y); };
    // Nearness counts from the middle of the capitals. With baselines 0 and -1.2, y = -0.3 is 0.66
    // from the first middle and 0.54 from the second, so the lower line wins and 0.9 / 0.72 clamps
    // to 1. `baselines` must not be empty.
    return std::clamp((y - std::ranges::min(baselines, {}, distance)) / kCapitalHeight, 0.0f, 1.0f);
}

Color4B mix(Color4B from, Color4B to, float t) {
    const auto channel = [t](float a, float b) { return uint8_t(std::lround(std::lerp(a, b, t))); };
    return {channel(from.r, to.r), channel(from.g, to.g), channel(from.b, to.b), channel(from.a, to.a)};
}

/// Lays a plain colour over a premultiplied pixel.
void layOver(Color4B& pixel, Color4B color, uint8_t coverage) {
    if (coverage == 0)
        return;
    const int alpha = color.a * coverage / 255;
    const auto channel = [alpha](int below, int above) {
        return uint8_t((above * alpha + below * (255 - alpha)) / 255);
    };
    // Alpha blends like a colour channel of 255: white at alpha 64 over a clear pixel gives 64 in
    // all four channels, which is premultiplied.
    pixel = {channel(pixel.r, color.r), channel(pixel.g, color.g), channel(pixel.b, color.b), channel(pixel.a, 255)};
}

} // namespace

std::unique_ptr<OutlineFont> OutlineFont::open(FontStyle style) {
    // Faces that fail to load are dropped first, so that `_faces` and `_style.faces` share their
    // indices, as `chooseFace` needs.
    std::erase_if(style.faces, [](const FontStyle::Face& face) { return !FontFace::load(face.file); });
    if (style.faces.empty())
        return nullptr;

    auto font = std::make_unique<OutlineFont>();
    for (const FontStyle::Face& face : style.faces)
        font->_faces.push_back(FontFace::load(face.file));
    // A line height of 1.2 gives an ascent of 0.96, which leaves 0.24 above the capitals and 0.24
    // below the baseline. This reads `style` before it is moved from.
    font->_metrics = {style.size, style.lineHeight, (style.lineHeight + kCapitalHeight) / 2};
    font->_style = std::move(style);
    return font;
}

// Prefers the first face that has the character and whose language begins the language code, as
// "zh" begins "zh-cn"; failing that, the first that has it at all. Face 0 answers when none does,
// and `open` makes sure it exists.
uint32_t OutlineFont::chooseFace(char32_t character, const std::string& language) const {
    std::optional<uint32_t> foreign;
    for (uint32_t i = 0; i < _faces.size(); ++i) {
        if (!_faces[i]->has(character))
            continue;
        if (language.starts_with(_style.faces[i].language))
            return i;
        foreign = foreign.value_or(i);
    }
    return foreign.value_or(0);
}

void OutlineFont::shape(std::u32string_view paragraph, size_t begin, size_t end, bool rightToLeft,
                        std::vector<Glyph>& glyphs) const {
    const std::string language = Localizer::current().getLanguageCode();
    while (begin < end) {
        const uint32_t face = chooseFace(paragraph[begin], language);
        hb_script_t script = scriptOf(paragraph[begin]);
        const auto continuesRun = [&](char32_t character) {
            const hb_script_t own = scriptOf(character);
            // Combining marks stay with their base, whichever face would be chosen for them alone.
            if (own == HB_SCRIPT_INHERITED)
                return true;
            if (chooseFace(character, language) != face)
                return false;
            // A run that opens with digits or punctuation takes on the script of the first letter
            // behind them, so "(abc" can stay whole.
            if (script == HB_SCRIPT_COMMON)
                script = own;
            return own == script || own == HB_SCRIPT_COMMON;
        };
        size_t runEnd = begin + 1;
        while (runEnd < end && continuesRun(paragraph[runEnd]))
            ++runEnd;

        const size_t first = glyphs.size();
        _faces[face]->shape(paragraph, begin, runEnd, rightToLeft, glyphs);
        const float extra = takesTracking(script) ? _style.tracking + _style.grow : 0;
        for (Glyph& glyph : std::span(glyphs).subspan(first)) {
            glyph.face = face;
            // Half of the extra goes before the glyph and half behind it, which keeps it centred
            // in its wider advance.
            glyph.position.x += extra / 2;
            glyph.advance += glyph.advance > 0 ? extra : 0;
        }
        begin = runEnd;
    }
}

Rect OutlineFont::paintedBox(const TextLayout& layout) const {
    constexpr float kFar = std::numeric_limits<float>::max();
    // The box starts inside out, so it needs at least one glyph; `makeSprites` returns early
    // without any.
    Vec2 low(kFar, kFar);
    Vec2 high(-kFar, -kFar);
    for (const Glyph& glyph : layout.glyphs) {
        const Rect ink = _faces[glyph.face]->inkBox(glyph.id);
        for (const Vec2 corner : {glyph.position + ink.origin, glyph.position + ink.origin + _style.shadowOffset}) {
            low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
            high = {std::max(high.x, corner.x + ink.size.width), std::max(high.y, corner.y + ink.size.height)};
        }
    }
    const float reach = _style.grow + _style.outlineWidth + _style.shadowBlur;
    return {low.x - reach, low.y - reach, high.x - low.x + 2 * reach, high.y - low.y + 2 * reach};
}

std::vector<TextSprite> OutlineFont::makeSprites(const TextLayout& layout, float density) const {
    if (layout.glyphs.empty())
        return {};
    const Rect box = paintedBox(layout);
    Canvas canvas;
    // At size 40 and density 2 an em takes 80 pixels, but a box 100 em wide lowers that to 4000 /
    // 100 = 40. The 1 avoids dividing by zero when nothing has ink.
    canvas.em =
        std::min(layout.fontSize * density, kLongestTextureSide / std::max({box.size.width, box.size.height, 1.f}));
    canvas.origin = box.origin - Vec2(kMargin, kMargin) / canvas.em;
    canvas.width = int(std::ceil(box.size.width * canvas.em)) + 2 * kMargin;
    canvas.height = int(std::ceil(box.size.height * canvas.em)) + 2 * kMargin;

    // The painter copies the layout and canvas but holds the font by plain pointer, so the font
    // must outlive every call of it.
    TextSprite sprite{create<Texture>(canvas.width, canvas.height, [=, this] { return paint(layout, canvas); })};
    const Vec2 corner = canvas.origin * layout.fontSize;
    // Points to a texture pixel. Where the side limit lowered `em`, pixels grow and the text keeps
    // its size.
    const float pixel = layout.fontSize / canvas.em;
    sprite.quad.setRect({corner.x, corner.y, canvas.width * pixel, canvas.height * pixel});
    sprite.quad.setTexCorners({});
    return {sprite};
}

Coverage OutlineFont::cover(const TextLayout& layout, const Canvas& canvas, float grow) const {
    Coverage coverage(canvas.width, canvas.height);
    for (const Glyph& glyph : layout.glyphs) {
        const Vec2 origin = (glyph.position - canvas.origin) * canvas.em;
        _faces[glyph.face]->draw(glyph.id, canvas.em, origin, grow * canvas.em, coverage);
    }
    return coverage;
}

Image OutlineFont::paint(const TextLayout& layout, const Canvas& canvas) const {
    const bool outlined = _style.outlineWidth > 0;
    const bool shadowed = _style.shadowColor.a > 0;
    const Coverage fill = cover(layout, canvas, _style.grow);
    Coverage outline = outlined ? cover(layout, canvas, _style.grow + _style.outlineWidth) : Coverage(0, 0);
    // Stroking leaves a pinhole in every counter that is narrower than the outline.
    if (outlined)
        outline.coverAround(fill, int(_style.outlineWidth * canvas.em) - 1);
    // Taken after the pinholes are closed, so an outlined text casts a solid shadow.
    Coverage shadow = !shadowed ? Coverage(0, 0) : outlined ? outline : fill;
    shadow.blur(int(std::lround(_style.shadowBlur * canvas.em / 2)));
    const int shadowX = int(std::lround(_style.shadowOffset.x * canvas.em));
    const int shadowY = int(std::lround(_style.shadowOffset.y * canvas.em));

    Image image(canvas.width, canvas.height);
    for (int y = 0; y < canvas.height; ++y) {
        const float height = heightInLine(canvas.origin.y + y / canvas.em, layout.baselines);
        const Color4B fillColor = mix(_style.bottomColor, _style.topColor, height);
        for (int x = 0; x < canvas.width; ++x) {
            // The canvas counts rows upwards from the bottom, the image downwards from the top.
            Color4B& pixel = image.at(x, canvas.height - 1 - y);
            // The order puts the shadow lowest and the fill on top. Shifted places can lie outside
            // the coverage, and unused layers are 0 by 0, so `at` has to give 0 there.
            layOver(pixel, _style.shadowColor, shadow.at(x - shadowX, y - shadowY));
            layOver(pixel, _style.outlineColor, outline.at(x, y));
            layOver(pixel, fillColor, fill.at(x, y));
        }
    }
    return image;
}

} // namespace engine
