#pragma once

#include "nimbrel/reader/LayerLoader.h"

namespace nimbrel {

/// Loads layers that shade from one colour to another.
class LayerGradientLoader : public LayerLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeColor3(const Property& property, engine::Color3B value) override;
    void onHandlePropTypeByte(const Property& property, std::uint8_t value) override;
    void onHandlePropTypePoint(const Property& property, engine::Vec2 value) override;
};

} // namespace nimbrel
