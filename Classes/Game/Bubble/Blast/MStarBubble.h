#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Bursts every bubble of one colour: that of the shot next to it, or the launcher's draw when a blast reaches it.
class MStarBubble : public MBubble {
public:
    static MStarBubble* create() { return engine::create<MStarBubble>(); }
    bool init() override;

    void explodeForBubbleId(int id);
    float explode(float time) override;
    void explodeEffect() override;
};
