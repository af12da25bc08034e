#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Joins any chain, and turns into a special bubble drawn by lot when that bursts.
class MRandomBubble : public MBubble {
public:
    static MRandomBubble* create() { return engine::create<MRandomBubble>(); }
    bool init() override;

    void putBubbleForNextId() override;
    /// Draws the lot and gives the cell to what comes out.
    void randomBubble();

private:
    static int getRandomNormalBubbleId();
};
