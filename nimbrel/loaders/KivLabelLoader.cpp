/*
 * Builds KivLabel nodes and sets the front and back layer separately for fonts, localized fonts,
 * colours and opacities. Text, localization, alignment, dimensions, wrapping and line spacing are
 * set once for the whole label. Names that a handler does not know go to NodeLoader, except
 * colours, which are logged as unexpected.
 */
#include "nimbrel/loaders/KivLabelLoader.h"

#include "nimbrel/loaders/TextProperties.h"
#include "nimbrel/nodes/KivLabel.h"

using namespace engine;

namespace nimbrel {

Node* KivLabelLoader::createNode(Node*, KIVReader&) {
    return KivLabel::create();
}

// Nothing is copied from one layer to the other here: a file that gives just "frontBMFntFile"
// causes no call for the back font.
void KivLabelLoader::onHandlePropTypeFntFile(const Property& property, const std::string& file) {
    if (property.name == "frontBMFntFile")
        property.nodeAs<KivLabel>().setFrontBMFontFilePath(file);
    else if (property.name == "backBMFntFile")
        property.nodeAs<KivLabel>().setBackBMFontFilePath(file);
    else
        NodeLoader::onHandlePropTypeFntFile(property, file);
}

void KivLabelLoader::onHandlePropTypeFontI18n(const Property& property, const LocalizationFonts& fonts) {
    if (property.name == "frontFontI18n")
        property.nodeAs<KivLabel>().setFrontLocalizationFonts(fonts);
    else if (property.name == "backFontI18n")
        property.nodeAs<KivLabel>().setBackLocalizationFonts(fonts);
    else
        NodeLoader::onHandlePropTypeFontI18n(property, fonts);
}

void KivLabelLoader::onHandlePropTypeText(const Property& property, const std::string& text) {
    if (property.name == "string")
        property.nodeAs<KivLabel>().setLocalizationString(text);
    else
        NodeLoader::onHandlePropTypeText(property, text);
}

// The helper checks the name and reports whether it took the model; false sends the property on to
// NodeLoader.
void KivLabelLoader::onHandlePropTypeLocalizationV2(const Property& property, const LocalizationModelV2& model) {
    if (!applyLocalization(property.nodeAs<KivLabel>(), property.name, model))
        NodeLoader::onHandlePropTypeLocalizationV2(property, model);
}

// Whether the name is an alignment is decided in applyAlignment, which LabelLoader uses too, so a
// change there affects both kinds of label.
void KivLabelLoader::onHandlePropTypeIntegerLabeled(const Property& property, int value) {
    if (!applyAlignment(property.nodeAs<KivLabel>(), property.name, value))
        NodeLoader::onHandlePropTypeIntegerLabeled(property, value);
}

void KivLabelLoader::onHandlePropTypeSize(const Property& property, Size value) {
    if (property.name == "dimensions")
        property.nodeAs<KivLabel>().setDimensions(value.width, value.height);
    else
        NodeLoader::onHandlePropTypeSize(property, value);
}

void KivLabelLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    if (property.name == "enableWrap")
        property.nodeAs<KivLabel>().enableWrap(value);
    else
        NodeLoader::onHandlePropTypeCheck(property, value);
}

void KivLabelLoader::onHandlePropTypeFloat(const Property& property, float value) {
    if (property.name == "lineSpace")
        property.nodeAs<KivLabel>().setLineSpacing(value);
    else
        NodeLoader::onHandlePropTypeFloat(property, value);
}

// The fallback differs from that of the other handlers: a name other than the two layer colours is
// logged and not offered to NodeLoader, so a plain "color" is not applied to the label.
void KivLabelLoader::onHandlePropTypeColor3(const Property& property, Color3B value) {
    if (property.name == "frontColor")
        property.nodeAs<KivLabel>().setFrontColor(value);
    else if (property.name == "backColor")
        property.nodeAs<KivLabel>().setBackColor(value);
    else
        logUnexpected(property);
}

// Opacity, unlike colour, still falls back to NodeLoader, so other byte properties get their
// chance there.
void KivLabelLoader::onHandlePropTypeByte(const Property& property, uint8_t value) {
    if (property.name == "frontOpacity")
        property.nodeAs<KivLabel>().setFrontOpacity(value);
    else if (property.name == "backOpacity")
        property.nodeAs<KivLabel>().setBackOpacity(value);
    else
        NodeLoader::onHandlePropTypeByte(property, value);
}

} // namespace nimbrel
