#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// The properties of baked animations. The layer that has the node class registers `KivBakeNodeLoaderOf` it as
/// "KivBakeNode".
class KivBakeNodeLoader : public NodeLoader {
protected:
    void onHandlePropTypeTexture(const Property& property, engine::Texture* texture) override;
    void onHandlePropTypeSpriteFrame(const Property& property, engine::SpriteFrame* frame) override;
    void onHandlePropTypeBakeDataFile(const Property& property, const std::string& file) override;
    void onHandlePropTypeBakeAnimation(const Property& property, const AnimationPose& pose) override;
};

template <class BakeNode>
class KivBakeNodeLoaderOf : public KivBakeNodeLoader {
protected:
    engine::Node* createNode(engine::Node*, KIVReader&) override {
        auto* node = engine::create<BakeNode>();
        if (node)
            node->scheduleUpdate();
        return node;
    }
};

} // namespace nimbrel
