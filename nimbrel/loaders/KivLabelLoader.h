/*
 * Declares the loader for KivLabel on top of NodeLoader rather than LabelLoader, so what the two
 * share in text handling comes from the helpers in TextProperties.h and not by inheritance.
 */
#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// Loads two-layer labels. Their colours are those of the layers: "color" is not among their properties.
class KivLabelLoader : public NodeLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeFntFile(const Property& property, const std::string& file) override;
    void onHandlePropTypeFontI18n(const Property& property, const engine::LocalizationFonts& fonts) override;
    void onHandlePropTypeText(const Property& property, const std::string& text) override;
    void onHandlePropTypeLocalizationV2(const Property& property, const engine::LocalizationModelV2& model) override;
    void onHandlePropTypeIntegerLabeled(const Property& property, int value) override;
    void onHandlePropTypeSize(const Property& property, engine::Size value) override;
    void onHandlePropTypeCheck(const Property& property, bool value) override;
    void onHandlePropTypeFloat(const Property& property, float value) override;
    // Does not fall back to NodeLoader: names other than "frontColor" and "backColor" are logged.
    void onHandlePropTypeColor3(const Property& property, engine::Color3B value) override;
    // Takes "frontOpacity" and "backOpacity", from 0 to 255, and leaves other bytes to NodeLoader.
    void onHandlePropTypeByte(const Property& property, std::uint8_t value) override;
};

} // namespace nimbrel
