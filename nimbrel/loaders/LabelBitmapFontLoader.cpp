/*
 * Adds the bitmap font file, line spacing and localized fonts to what LabelLoader sets. There is
 * no createNode here: the Label made by LabelLoader is used, which is why the casts go to Label.
 */
#include "nimbrel/loaders/LabelBitmapFontLoader.h"

#include "engine/text/Label.h"

using namespace engine;

namespace nimbrel {

void LabelBitmapFontLoader::onHandlePropTypeFntFile(const Property& property, const std::string& file) {
    if (property.name == "fntFile")
        property.nodeAs<Label>().setDefaultFont(file);
    else
        LabelLoader::onHandlePropTypeFntFile(property, file);
}

void LabelBitmapFontLoader::onHandlePropTypeFloat(const Property& property, float value) {
    if (property.name == "lineSpace")
        property.nodeAs<Label>().setLineSpacing(value);
    else
        LabelLoader::onHandlePropTypeFloat(property, value);
}

// Takes "fontI18n", the single counterpart of KivLabelLoader's front and back fonts.
void LabelBitmapFontLoader::onHandlePropTypeFontI18n(const Property& property, const LocalizationFonts& fonts) {
    if (property.name == "fontI18n")
        property.nodeAs<Label>().setLocalizationFonts(fonts);
    else
        LabelLoader::onHandlePropTypeFontI18n(property, fonts);
}

} // namespace nimbrel
