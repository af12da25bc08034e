/*
 * A fire whose delays are indexed by ring: the cell at once, the first ring after 4/30 s, the
 * second after 8/30 s.
 */
#pragma once

#include "Classes/Game/Bubble/Blast/MPowerBubble.h"

/// Blasts two rings round itself.
class MFireBubble : public MPowerBubble {
public:
    static MFireBubble* create() { return engine::create<MFireBubble>(); }
    bool init() override;

    static constexpr std::array animFireTimeList{0.0f, 4.0f / 30, 8.0f / 30};
    static BubbleList getFireExplodeBubbles(engine::Vec2 cell, float base);

    float forceExplode(float time) override;
    void explodeEffect() override;
};
