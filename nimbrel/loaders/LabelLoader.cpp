/*
 * Creates a Label and sets the properties that do not depend on the kind of font: text, both
 * localization models, alignment, dimensions and wrapping. The text and the older localization
 * model can both write the label's string, so their order in the file matters. Other names go to
 * NodeLoader.
 */
#include "nimbrel/loaders/LabelLoader.h"

#include "engine/text/Label.h"
#include "nimbrel/loaders/TextProperties.h"

using namespace engine;

namespace nimbrel {

Node* LabelLoader::createNode(Node*, KIVReader&) {
    return engine::create<Label>();
}

void LabelLoader::onHandlePropTypeText(const Property& property, const std::string& text) {
    if (property.name == "string")
        property.nodeAs<Label>().setLocalizationString(text);
    else
        NodeLoader::onHandlePropTypeText(property, text);
}

// The model is stored whenever the name matches, but its key becomes the text only if it is marked
// localized and the label has no localized V2 model yet. If a localized V2 model was read first,
// the older model's key is therefore not used as the text.
void LabelLoader::onHandlePropTypeLocalization(const Property& property, const LocalizationModel& model) {
    if (property.name != "localization")
        return NodeLoader::onHandlePropTypeLocalization(property, model);
    auto& label = property.nodeAs<Label>();
    label.setLocalizationModel(model);
    if (model.localized && !label.getLocalizationModelV2().localized)
        label.setLocalizationString(model.key);
}

void LabelLoader::onHandlePropTypeLocalizationV2(const Property& property, const LocalizationModelV2& model) {
    if (!applyLocalization(property.nodeAs<Label>(), property.name, model))
        NodeLoader::onHandlePropTypeLocalizationV2(property, model);
}

void LabelLoader::onHandlePropTypeIntegerLabeled(const Property& property, int value) {
    if (!applyAlignment(property.nodeAs<Label>(), property.name, value))
        NodeLoader::onHandlePropTypeIntegerLabeled(property, value);
}

void LabelLoader::onHandlePropTypeSize(const Property& property, Size value) {
    if (property.name == "dimensions")
        property.nodeAs<Label>().setDimensions(value.width, value.height);
    else
        NodeLoader::onHandlePropTypeSize(property, value);
}

void LabelLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    if (property.name == "enableWrap")
        property.nodeAs<Label>().enableWrap(value);
    else
        NodeLoader::onHandlePropTypeCheck(property, value);
}

} // namespace nimbrel
