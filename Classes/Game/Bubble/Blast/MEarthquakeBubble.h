#pragma once

#include "Classes/Game/Bubble/Blast/MPowerBubble.h"

/// As a shot it shakes two in three bubbles of the two rings round it loose.
class MEarthquakeBubble : public MPowerBubble {
public:
    static MEarthquakeBubble* create() { return engine::create<MEarthquakeBubble>(); }
    bool init() override;

    float validate() override;
};
