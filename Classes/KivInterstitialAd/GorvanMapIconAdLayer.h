#pragma once

#include "Classes/Tool/SceneFile.h"
#include "Classes/Tool/SceneFileNode.h"

/// The house-ad icon on the map. Switched off: without an ad it hides.
class GorvanMapIconAdLayer : public SceneFileNode<engine::Layer> {
public:
    void onEnter() override {
        SceneFileNode::onEnter();
        setVisible(false);
    }
};

using GorvanMapIconAdLayerLoader = LoaderOf<GorvanMapIconAdLayer>;
