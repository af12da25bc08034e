#pragma once

#include "engine/scene/Layer.h"

/// Keeps every touch from what lies below it, for as long as it and all its ancestors are visible.
class BlockTouchLayer : public engine::Layer {
public:
    static BlockTouchLayer* create() { return engine::create<BlockTouchLayer>(); }
    bool init() override;
    void onEnter() override;

    bool hasVisibleParents() const { return !hasHiddenAncestor(); }

private:
    void _registTouch();

    // Not the layer's own listener: that one follows "isTouchEnabled", which must not open the barrier.
    engine::RefPtr<engine::TouchListener> _barrier;
};
