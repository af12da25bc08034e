#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// The balloon: an anchor that pops at any shot next to it, and by itself once it holds nothing.
class MSkyBubble2 : public MBubble {
public:
    static MSkyBubble2* create() { return engine::create<MSkyBubble2>(); }
    bool init() override;

    float onStriked(int shotId) override;

    // For callers outside this repository.
    /// Pops at once if it has no neighbour.
    void checkSkyExplode();
};
