/*
 * Offers the interface of a single label over two stacked ones. Text, layout, wrapping and
 * blending are shared: their setters write to both layers, so their getters can ask the front one
 * alone. Font, colour and opacity belong to one layer, and their setters and getters come in a
 * front and a back form. A new shared property should be written to both layers, or the front's
 * answer would no longer hold for the back.
 */
#pragma once

#include "engine/text/Label.h"

/// Draws one text twice, a front layer over a back layer, each with its own font, colour and opacity. Both are laid
/// out from the lower left corner; the node is as large as the larger of them.
class KivLabel : public engine::Node, public engine::BlendProtocol {
public:
    static KivLabel* create() { return engine::create<KivLabel>(); }
    bool init() override;

    void setString(const std::string& text);
    // Holds for the back layer too, since setString gives both the same text.
    const std::string& getString() const { return _front->getString(); }
    void setLocalizationString(const std::string& key);
    /// Leaves the content size as it is.
    void updatePlaceHolderContent(const std::string& v1, const std::string& v2 = {}, const std::string& v3 = {},
                                  const std::string& v4 = {});

    void setLocalizationModelV2(const engine::LocalizationModelV2& model);
    const engine::LocalizationModelV2& getLocalizationModelV2() const { return _front->getLocalizationModelV2(); }
    /// This label knows only the second generation: the first stays empty.
    void setLocalizationModel(const engine::LocalizationModel&) {}
    // Reads the front layer, which never receives what is passed to the setter above.
    const engine::LocalizationModel& getLocalizationModel() const { return _front->getLocalizationModel(); }

    void setDimensions(float width, float height);
    engine::Size getDimensions() const { return _front->getDimensions(); }
    void setHorizontalAlignment(engine::TextHAlignment alignment);
    engine::TextHAlignment getHorizontalAlignment() const { return _front->getHorizontalAlignment(); }
    void setVerticalAlignment(engine::TextVAlignment alignment);
    engine::TextVAlignment getVerticalAlignment() const { return _front->getVerticalAlignment(); }
    void enableWrap(bool wrap);
    bool isWrapEnabled() const { return _front->isWrapEnabled(); }
    void setLineSpacing(float points);
    float getLineSpacing() const { return _front->getLineSpacing(); }
    // Overrides the blend protocol so that one call reaches both layers; the node keeps no blend
    // function of its own.
    void setBlendFunc(const engine::BlendFunc& blendFunc) override;
    const engine::BlendFunc& getBlendFunc() const override { return _front->getBlendFunc(); }

    // Colour and opacity go straight to the layer with no refit, as they do not change how much
    // room the text takes.
    void setFrontColor(engine::Color3B color) { _front->setColor(color); }
    void setFrontOpacity(uint8_t opacity) { _front->setOpacity(opacity); }
    // Can change the size of the whole node, though it touches just the front layer.
    void setFrontBMFontFilePath(const std::string& file);
    void setFrontLocalizationFonts(const engine::LocalizationFonts& fonts);

    void setBackColor(engine::Color3B color) { _back->setColor(color); }
    void setBackOpacity(uint8_t opacity) { _back->setOpacity(opacity); }
    void setBackBMFontFilePath(const std::string& file);
    void setBackLocalizationFonts(const engine::LocalizationFonts& fonts);

    // For callers outside this repository.
    engine::Color3B getFrontColor() const { return _front->getColor(); }
    uint8_t getFrontOpacity() const { return _front->getOpacity(); }
    const std::string& getFrontBMFontFilePath() const { return _front->getDefaultFont(); }
    const engine::LocalizationFonts& getFrontLocalizationFonts() const { return _front->getLocalizationFonts(); }
    engine::Color3B getBackColor() const { return _back->getColor(); }
    uint8_t getBackOpacity() const { return _back->getOpacity(); }
    const std::string& getBackBMFontFilePath() const { return _back->getDefaultFont(); }
    const engine::LocalizationFonts& getBackLocalizationFonts() const { return _back->getLocalizationFonts(); }

private:
    engine::Label* addLayer(int z);
    // Calls one Label method on both layers with the same arguments, then refits the node. The
    // template is defined in the .cpp file, so it can be used only there.
    template <class Method, class... Args>
    void changeBoth(Method method, const Args&... args);
    // Has to run after a change to either layer that can alter its size; the node does not follow
    // its layers by itself.
    void fitToLayers();

    // Both layers are set in init and not replaced later. The inline accessors dereference them
    // without a check.
    engine::RefPtr<engine::Label> _back;
    engine::RefPtr<engine::Label> _front;
};
