#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Lets shots pass, and bursts when one has passed or lands next to it.
class MAirBubble : public MBubble {
public:
    static MAirBubble* create() { return engine::create<MAirBubble>(); }
    bool init() override;

    float onStriked(int) override { return explode(0.1f); }
};
