#pragma once

#include "engine/scene/Node.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/LayerFileNode.h"

/// The moving icon of one house ad. Its sheet must be in the cache.
class GorvanIconLayer : public LayerFileNode<engine::Node> {
public:
    /// Null when the file cannot be read or gives the icon no width. Its root's class is named like the file.
    static GorvanIconLayer* Layer(const std::string& path);

    /// Makes it as wide as the holder, and cuts off what sticks out.
    void toParentLayer(engine::Node* holder);
    void onEnter() override;
};

using GorvanIconLayerLoader = nimbrel::LoaderOf<GorvanIconLayer, nimbrel::NodeLoader>;
