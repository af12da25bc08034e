#pragma once

#include "nimbrel/loaders/SpriteLoader.h"

namespace nimbrel {

/// Loads sprites that pick their frame by a number.
class DrulmFrameActionSpriteLoader : public SpriteLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeString(const Property& property, const std::string& value) override;
    void onHandlePropTypeByte(const Property& property, std::uint8_t value) override;
};

} // namespace nimbrel
