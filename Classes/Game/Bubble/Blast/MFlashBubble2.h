#pragma once

#include "Classes/Game/Bubble/Blast/MFlashBubble.h"

/// A flash that goes off at the strike, and cuts through chains.
class MFlashBubble2 : public MPowerBubble {
public:
    static MFlashBubble2* create() { return engine::create<MFlashBubble2>(); }
    bool init() override;

    static constexpr auto animFlash2TimeList = MFlashBubble::animFlashTimeList;
    static BubbleList getFlashExplodeBubbles(engine::Vec2 cell, float base);

    float forceExplode(float time) override;
};
