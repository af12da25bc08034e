/*
 * Fills a button from scene properties, most of which exist once for each state and carry it as a
 * suffix. Each handler lets stateOf() split the name and passes it to ControlLoader when no state
 * comes out. The localization handlers also store their model on the button and may set the title
 * of the normal state. There the second version takes precedence over the first, in whichever
 * order the two arrive.
 */
#include "nimbrel/loaders/ControlButtonLoader.h"

#include "engine/ui/ControlButton.h"

using namespace engine;

namespace nimbrel {
namespace {

/// The state that a name such as "title|2" means, when it begins with `stem`.
std::optional<ControlState> stateOf(std::string_view name, std::string_view stem) {
    // With the stem "title", "title|2" leaves "|2" and means Highlighted. "titleTTF|2" begins with
    // the same stem but leaves "TTF|2", which matches no state, so stems that begin alike don't
    // get mixed up.
    if (!name.starts_with(stem))
        return {};
    name.remove_prefix(stem.size());
    if (name == "|1")
        return ControlState::Normal;
    if (name == "|2")
        return ControlState::Highlighted;
    if (name == "|3")
        return ControlState::Disabled;
    // A name without a suffix or with another number, such as "title" or "title|4", has no state
    // and ends up in the base loader.
    return {};
}

} // namespace

Node* ControlButtonLoader::createNode(Node*, KIVReader&) {
    return ControlButton::create();
}

void ControlButtonLoader::onHandlePropTypeString(const Property& property, const std::string& title) {
    if (const auto state = stateOf(property.name, "title"))
        property.nodeAs<ControlButton>().setTitleForState(title, *state);
    else
        ControlLoader::onHandlePropTypeString(property, title);
}

void ControlButtonLoader::onHandlePropTypeFontTTF(const Property& property, const std::string& font) {
    if (const auto state = stateOf(property.name, "titleTTF"))
        property.nodeAs<ControlButton>().setTitleTTFForState(font, *state);
    else
        ControlLoader::onHandlePropTypeFontTTF(property, font);
}

void ControlButtonLoader::onHandlePropTypeFloatScale(const Property& property, float value) {
    // The longer stem keeps sizes apart from the font names under "titleTTF".
    if (const auto state = stateOf(property.name, "titleTTFSize"))
        property.nodeAs<ControlButton>().setTitleTTFSizeForState(value, *state);
    else
        ControlLoader::onHandlePropTypeFloatScale(property, value);
}

void ControlButtonLoader::onHandlePropTypeColor3(const Property& property, Color3B value) {
    if (const auto state = stateOf(property.name, "titleColor"))
        property.nodeAs<ControlButton>().setTitleColorForState(value, *state);
    else
        ControlLoader::onHandlePropTypeColor3(property, value);
}

void ControlButtonLoader::onHandlePropTypeSpriteFrame(const Property& property, SpriteFrame* frame) {
    if (const auto state = stateOf(property.name, "backgroundSpriteFrame"))
        property.nodeAs<ControlButton>().setBackgroundSpriteFrameForState(frame, *state);
    else
        ControlLoader::onHandlePropTypeSpriteFrame(property, frame);
}

void ControlButtonLoader::onHandlePropTypePoint(const Property& property, Vec2 value) {
    if (property.name == "labelAnchorPoint")
        property.nodeAs<ControlButton>().setLabelAnchorPoint(value);
    else
        ControlLoader::onHandlePropTypePoint(property, value);
}

void ControlButtonLoader::onHandlePropTypeLocalization(const Property& property, const LocalizationModel& model) {
    if (property.name != "localization")
        return ControlLoader::onHandlePropTypeLocalization(property, model);
    auto& button = property.nodeAs<ControlButton>();
    button.setLocalizationModel(model);
    // Leaves the title alone if a localized second model came first. If that model comes later,
    // its handler overwrites the title set here, so its text wins either way.
    if (model.localized && !button.getLocalizationModelV2().localized)
        button.setTitleForState(Localizer::current().getString(model.key, model), ControlState::Normal);
}

void ControlButtonLoader::onHandlePropTypeLocalizationV2(const Property& property, const LocalizationModelV2& model) {
    if (property.name != "localizationV2")
        return ControlLoader::onHandlePropTypeLocalizationV2(property, model);
    auto& button = property.nodeAs<ControlButton>();
    button.setLocalizationModelV2(model);
    // A model that is not localized is stored all the same, but the title stays as it was.
    if (model.localized)
        button.setTitleForState(Localizer::current().getString(model.lanKey, model), ControlState::Normal);
}

} // namespace nimbrel
