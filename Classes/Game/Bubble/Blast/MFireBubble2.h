/*
 * A fire whose three delays are indexed by ring: none for the cell, 0.2 s for the first ring, a
 * third of a second for the second.
 */
#pragma once

#include "Classes/Game/Bubble/Blast/MPowerBubble.h"

/// A fire that goes off at the strike.
class MFireBubble2 : public MPowerBubble {
public:
    static MFireBubble2* create() { return engine::create<MFireBubble2>(); }
    bool init() override;

    static constexpr std::array animFire2TimeList{0.0f, 0.2f, 1.0f / 3};
    static BubbleList getFireExplodeBubbles(engine::Vec2 cell, float base);

    float forceExplode(float time) override;
};
