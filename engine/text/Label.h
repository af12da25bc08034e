#pragma once

#include "engine/render/BlendFunc.h"
#include "engine/scene/Node.h"
#include "engine/text/Localization.h"
#include "engine/text/TextAlignment.h"

#include <memory>
#include <string>

namespace engine {

class Font;
class TextBlock;

/// A font file and the size to use it at.
struct TTFConfig {
    std::string fontFilePath;
    float fontSize = 12;
};

/// A text in any script, anchored at its centre. Its content size is its dimensions, or where those are 0 that of the
/// text; a text too large for the dimensions is shrunk until it fits.
///
/// Wherever a font file is asked for, it may be an outline font (".ttf", ".otf"), a bitmap font (".fnt") or a style
/// (".font", see FontStyle.h). The system font, also for a file that cannot be read, is "fonts/default.font".
class Label : public Node, public BlendProtocol {
public:
    static Label* create() { return engine::create<Label>(); }

    Label();
    ~Label() override;

    bool init() override;
    /// `font` is a font file if there is one of that name, else a system font. Size 0 is the font's own.
    bool init(const std::string& text, const std::string& font, float size = 0);

    /// UTF-8; also becomes the template of updatePlaceHolderContent.
    void setString(const std::string& text);
    const std::string& getString() const { return _text; }
    /// Shows the template with its first "#!1" to "#!4" replaced by the localized values.
    void updatePlaceHolderContent(const std::string& v1, const std::string& v2 = {}, const std::string& v3 = {},
                                  const std::string& v4 = {});

    /// Size 0 is the font's own. False, and no change, for an empty path or an unreadable file.
    bool setBMFontFilePath(const std::string& file, float size = 0);
    const std::string& getBMFontFilePath() const { return _bitmapFontFile; }
    bool setTTFConfig(const TTFConfig& config);
    const TTFConfig& getTTFConfig() const { return _ttfConfig; }
    void setSystemFontName(const std::string& name);
    const std::string& getSystemFontName() const { return _systemFontName; }
    void setSystemFontSize(float size);
    float getSystemFontSize() const { return _systemFontSize; }
    /// The size in use, whichever way the font was set.
    float getFontSize() const { return _fontSize; }

    void setAlignment(TextHAlignment horizontal, TextVAlignment vertical);
    void setHorizontalAlignment(TextHAlignment alignment) { setAlignment(alignment, _vAlignment); }
    void setVerticalAlignment(TextVAlignment alignment) { setAlignment(_hAlignment, alignment); }
    TextHAlignment getHorizontalAlignment() const { return _hAlignment; }
    TextVAlignment getVerticalAlignment() const { return _vAlignment; }
    void setDimensions(float width, float height);
    Size getDimensions() const { return _dimensions; }
    /// On at first.
    void enableWrap(bool wrap);
    bool isWrapEnabled() const { return _wrap; }
    /// Extra points between lines.
    void setLineSpacing(float points);
    float getLineSpacing() const { return _lineSpacing; }
    /// Keeps this and later texts from getting wider than that by shrinking them; 0 lifts the limit.
    void shrinkToWidth(float width);
    int getLineCount() const;

    void setBlendFunc(const BlendFunc& blendFunc) override { _blendFunc = blendFunc; }
    const BlendFunc& getBlendFunc() const override { return _blendFunc; }

    void setLocalizationString(const std::string& key) { setString(getLocalizationString(key)); }
    /// The second-generation text of the key, else the first-generation one, else the key.
    std::string getLocalizationString(const std::string& key) const;
    void setLocalizationModel(const LocalizationModel& model);
    const LocalizationModel& getLocalizationModel() const { return _model; }
    void setLocalizationModelV2(const LocalizationModelV2& model);
    const LocalizationModelV2& getLocalizationModelV2() const { return _modelV2; }
    void setLocalizationFonts(const LocalizationFonts& fonts);
    const LocalizationFonts& getLocalizationFonts() const { return _localizationFonts; }
    void setDefaultFont(const std::string& file);
    const std::string& getDefaultFont() const { return _defaultFont; }

    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

private:
    void show(std::string text);
    void useFont(const Font* font, float size);
    void applyLocalizedFont();
    void layOut();

    std::string _text;
    std::string _template;

    /// Null for the system font.
    const Font* _font = nullptr;
    float _fontSize = 12;
    std::string _bitmapFontFile;
    TTFConfig _ttfConfig;
    std::string _systemFontName;
    float _systemFontSize = 12;

    TextHAlignment _hAlignment = TextHAlignment::Left;
    TextVAlignment _vAlignment = TextVAlignment::Top;
    Size _dimensions;
    float _maxWidth = 0;
    bool _wrap = true;
    float _lineSpacing = 0;
    BlendFunc _blendFunc;

    LocalizationModel _model;
    LocalizationModelV2 _modelV2;
    LocalizationFonts _localizationFonts;
    std::string _defaultFont;

    /// Null for an empty text.
    std::unique_ptr<TextBlock> _block;
};

} // namespace engine
