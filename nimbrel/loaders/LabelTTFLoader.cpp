/*
 * Sets font and size of a Label that uses either a font file or a system font, and lets the two
 * properties come in either order.
 */
#include "nimbrel/loaders/LabelTTFLoader.h"

#include "engine/files/FileUtils.h"
#include "engine/text/Label.h"

using namespace engine;

namespace nimbrel {

void LabelTTFLoader::onHandlePropTypeFontTTF(const Property& property, const std::string& font) {
    if (property.name != "fontName")
        return LabelLoader::onHandlePropTypeFontTTF(property, font);
    auto& label = property.nodeAs<Label>();
    if (FileUtils::getInstance()->fileExists(font))
        label.setTTFConfig({font, label.getFontSize()}); // The size may come before the font.
    else
        label.setSystemFontName(font);
}

// A path in the TTF config shows that a font file is in use. A size of 24 read before the font
// goes to the system font size, since the path is still empty; read after a font file, it goes
// into a new config with the same path.
void LabelTTFLoader::onHandlePropTypeFloatScale(const Property& property, float value) {
    if (property.name != "fontSize")
        return LabelLoader::onHandlePropTypeFloatScale(property, value);
    auto& label = property.nodeAs<Label>();
    if (!label.getTTFConfig().fontFilePath.empty())
        label.setTTFConfig({label.getTTFConfig().fontFilePath, value});
    else
        label.setSystemFontSize(value);
}

} // namespace nimbrel
