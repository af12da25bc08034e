#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// A coin that bursts when a shot lands next to it. Levels get an air bubble for its id.
class MCoinBubble : public MBubble {
public:
    static MCoinBubble* create() { return engine::create<MCoinBubble>(); }
    bool init() override;

    float onStriked(int) override { return explode(0.1f); }
};
