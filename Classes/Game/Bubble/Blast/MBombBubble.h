/*
 * A bomb whose delays are indexed by distance: none for the cell itself, a sixth of a second for
 * the cells round it.
 */
#pragma once

#include "Classes/Game/Bubble/Blast/MPowerBubble.h"

/// Blasts its six neighbours.
class MBombBubble : public MPowerBubble {
public:
    static MBombBubble* create() { return engine::create<MBombBubble>(); }
    bool init() override;

    static constexpr std::array animBombTimeList{0.0f, 1.0f / 6};
    static BubbleList getBombExplodeBubbles(engine::Vec2 cell, float base);

    float forceExplode(float time) override;
    void explodeEffect() override;
};
