#pragma once

#include "nimbrel/loaders/ControlLoader.h"

namespace nimbrel {

/// Loads buttons with a background and a title for each state. A button gets its title already localized.
class ControlButtonLoader : public ControlLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeString(const Property& property, const std::string& title) override;
    void onHandlePropTypeFontTTF(const Property& property, const std::string& font) override;
    void onHandlePropTypeFloatScale(const Property& property, float value) override;
    void onHandlePropTypeColor3(const Property& property, engine::Color3B value) override;
    void onHandlePropTypeSpriteFrame(const Property& property, engine::SpriteFrame* frame) override;
    void onHandlePropTypePoint(const Property& property, engine::Vec2 value) override;
    void onHandlePropTypeLocalization(const Property& property, const engine::LocalizationModel& model) override;
    void onHandlePropTypeLocalizationV2(const Property& property, const engine::LocalizationModelV2& model) override;
};

} // namespace nimbrel
