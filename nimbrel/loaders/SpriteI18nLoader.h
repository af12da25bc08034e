#pragma once

#include "nimbrel/loaders/SpriteLoader.h"

namespace nimbrel {

/// Loads sprites that show the frame of the player's language.
class SpriteI18nLoader : public SpriteLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeSpriteFrameI18n(const Property& property, const engine::ValueMap& frames) override;
};

} // namespace nimbrel
