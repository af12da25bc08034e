#pragma once

#include "Classes/Game/Bubble/Blast/MPowerBubble.h"

/// A bomb that goes off at the strike, and spares its like.
class MBombBubble2 : public MPowerBubble {
public:
    static MBombBubble2* create() { return engine::create<MBombBubble2>(); }
    bool init() override;

    static constexpr std::array animBomb2TimeList{0.0f, 1.0f / 6};
    static BubbleList getBombExplodeBubbles(engine::Vec2 cell, float base);

    float forceExplode(float time) override;
};
