/*
 * Shows a text as textured quads and lays it out anew when the text, the font or the box changes.
 * Font setters meet in one method that also settles the size in use, and the layout step then
 * replaces the text block and updates the content size. Drawing asks the block for sprites at a
 * density that suits the scale on screen and tints them. The localization setters pick a font file
 * through the current localizer.
 */
#include "engine/text/Label.h"

#include "engine/files/FileUtils.h"
#include "engine/render/Renderer.h"
#include "engine/text/TextBlock.h"

namespace engine {
namespace {

/// Texture pixels to a screen pixel: with two, a text is equally sharp at every fraction of a position.
constexpr float kOversampling = 2;
/// On screens this dense nobody sees the difference.
constexpr float kDenseScreen = 3;

/// Follows the label's scale in octaves, so that an animation paints the text anew a few times at most.
float textureDensity(float pixelScale, const Mat4& transform) {
    // Moves each switch to a finer octave forward: the first comes at a scale of about 1.62
    // instead of 2.
    constexpr float kOctaveShift = 0.3f;
    // The lengths of the transformed x and y axes, which a rotation leaves alone. The larger one
    // counts, so that a text stretched one way stays sharp.
    const float scale =
        std::max(std::hypot(transform.m[0], transform.m[1]), std::hypot(transform.m[4], transform.m[5]));
    // Limits the factor to between a half and 4. A scale of 0 gives minus infinity and ends at the
    // lower limit, but NaN passes through.
    const float octave = std::clamp(std::floor(std::log2(scale) + kOctaveShift), -1.0f, 2.0f);
    // Pixel scales of 1, 2, 3 and 4 give 2, 3, 3 and 4 before the octave is applied.
    return std::min(pixelScale * kOversampling, std::max(pixelScale, kDenseScreen)) * std::exp2(octave);
}

} // namespace

Label::Label() {
    setAnchorPoint({0.5f, 0.5f});
}

Label::~Label() = default;

bool Label::init() {
    return Node::init();
}

bool Label::init(const std::string& text, const std::string& font, float size) {
    if (font.ends_with(".fnt")) {
        setBMFontFilePath(font, size);
    } else if (FileUtils::getInstance()->fileExists(font)) {
        setTTFConfig({font, size});
    } else {
        // Set directly, because the call below already applies this size.
        _systemFontSize = size;
        setSystemFontName(font);
    }
    setString(text);
    return init();
}

void Label::setString(const std::string& text) {
    _template = text;
    show(text);
}

void Label::updatePlaceHolderContent(const std::string& v1, const std::string& v2, const std::string& v3,
                                     const std::string& v4) {
    std::string text = _template;
    std::string mark = "#!1";
    for (const std::string* value : {&v1, &v2, &v3, &v4}) {
        // Only the first occurrence of each mark is replaced. The template itself stays untouched,
        // so later calls can fill in new values.
        if (const size_t at = text.find(mark); at != text.npos)
            text.replace(at, mark.size(), getLocalizationString(*value));
        ++mark.back();
    }
    show(std::move(text));
}

void Label::show(std::string text) {
    // Setting the same text again costs no layout.
    if (text == _text)
        return;
    _text = std::move(text);
    layOut();
}

bool Label::setBMFontFilePath(const std::string& file, float size) {
    const Font* font = file.empty() ? nullptr : Font::load(file);
    if (!font)
        return false;
    _bitmapFontFile = file;
    useFont(font, size);
    return true;
}

bool Label::setTTFConfig(const TTFConfig& config) {
    _ttfConfig = config;
    const Font* font = config.fontFilePath.empty() ? nullptr : Font::load(config.fontFilePath);
    // Unlike with a bitmap font, a failure is applied too: the label then falls back to the system
    // font, while the config is kept as given.
    useFont(font, config.fontSize);
    return font != nullptr;
}

void Label::setSystemFontName(const std::string& name) {
    _systemFontName = name;
    // The name is only remembered; whatever it is, the one system font is used.
    useFont(nullptr, _systemFontSize);
}

void Label::setSystemFontSize(float size) {
    _systemFontSize = size;
    // While a font file is in use, the size is only stored for a later return to the system font.
    if (!_font)
        useFont(nullptr, size);
}

void Label::useFont(const Font* font, float size) {
    _font = font;
    const Font* shown = font ? font : Font::system();
    // Zero, negative, infinite and NaN sizes give way to the font's own. Without any font the size
    // is 0, for which nothing is laid out.
    _fontSize = std::isnormal(size) && size > 0 ? size : shown ? shown->getMetrics().ownSize : 0;
    layOut();
}

void Label::setAlignment(TextHAlignment horizontal, TextVAlignment vertical) {
    _hAlignment = horizontal;
    _vAlignment = vertical;
    layOut();
}

void Label::setDimensions(float width, float height) {
    _dimensions = {width, height};
    layOut();
}

void Label::enableWrap(bool wrap) {
    _wrap = wrap;
    layOut();
}

void Label::setLineSpacing(float points) {
    _lineSpacing = points;
    layOut();
}

void Label::shrinkToWidth(float width) {
    _maxWidth = width;
    layOut();
}

int Label::getLineCount() const {
    return _block ? int(_block->getLayout().baselines.size()) : 0;
}

void Label::layOut() {
    _block.reset();
    const Font* font = _text.empty() ? nullptr : _font ? _font : Font::system();
    if (font && _fontSize > 0) {
        const TextBox box{_dimensions, _maxWidth, _wrap, _lineSpacing, _hAlignment, _vAlignment};
        _block = std::make_unique<TextBlock>(_text, *font, _fontSize, box);
    }
    // Without a block the label still takes up its set dimensions.
    setContentSize(_block ? _block->getLayout().size : _dimensions);
}

std::string Label::getLocalizationString(const std::string& key) const {
    const Localizer& localizer = Localizer::current();
    if (_modelV2.localized) {
        // Getting the key back counts as having no translation, and the first-generation model is
        // asked instead.
        if (std::string text = localizer.getString(key, _modelV2); text != key)
            return text;
    }
    return localizer.getString(key, _model);
}

void Label::setLocalizationModel(const LocalizationModel& model) {
    _model = model;
    // Without a default font the label keeps the font it has. The text is not translated again
    // here; only the font follows the model.
    if (!_defaultFont.empty())
        applyLocalizedFont();
}

void Label::setLocalizationModelV2(const LocalizationModelV2& model) {
    _modelV2 = model;
    if (!_defaultFont.empty())
        applyLocalizedFont();
}

void Label::setLocalizationFonts(const LocalizationFonts& fonts) {
    _localizationFonts = fonts;
    applyLocalizedFont();
}

void Label::setDefaultFont(const std::string& file) {
    _defaultFont = file;
    applyLocalizedFont();
}

void Label::applyLocalizedFont() {
    // No size is passed, so the new font comes at its own size and an earlier one is lost. An
    // empty or unreadable path changes nothing.
    setBMFontFilePath(Localizer::current().getFontPath(_defaultFont, _localizationFonts, _modelV2, _model));
}

void Label::draw(Renderer& renderer, const Mat4& transform, uint32_t) {
    if (!_block || getDisplayedOpacity() == 0)
        return;
    const float density = textureDensity(renderer.getPixelScale(), transform);
    // Catches what a NaN in the transform or a pixel scale of 0 leads to.
    if (!std::isnormal(density))
        return;
    const Color4B color = vertexColor(getDisplayedColor(), getDisplayedOpacity(), true);
    for (TextSprite& sprite : _block->getSprites(density)) {
        // Coloured at each draw, so fades and tints need no new layout.
        sprite.quad.setColor(color);
        renderer.addQuad({sprite.texture, getProgramState(), _blendFunc, getGlobalZOrder()}, sprite.quad, transform);
    }
}

} // namespace engine
