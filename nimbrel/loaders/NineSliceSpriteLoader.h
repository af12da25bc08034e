#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// Loads stretched pictures, anchored at their lower left and sized only by "preferedSize".
class NineSliceSpriteLoader : public NodeLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeSpriteFrame(const Property& property, engine::SpriteFrame* frame) override;
    void onHandlePropTypeBlendFunc(const Property& property, const engine::BlendFunc& value) override;
    void onHandlePropTypeSize(const Property& property, engine::Size value) override;
    void onHandlePropTypeFloat(const Property& property, float value) override;
};

} // namespace nimbrel
