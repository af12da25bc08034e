#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Bursts when a shot lands next to it, and shows the player the top of the board.
class MMagnifier : public MBubble {
public:
    static MMagnifier* create() { return engine::create<MMagnifier>(); }
    bool init() override;

    float onStriked(int) override { return explode(0); }
    float forceExplode(float time) override;
    static void moveCamera();
};
