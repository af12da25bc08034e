#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// An anchor that gives way only to a blast.
class MStoneBubble : public MBubble {
public:
    static MStoneBubble* create() { return engine::create<MStoneBubble>(); }
    bool init() override;
};
