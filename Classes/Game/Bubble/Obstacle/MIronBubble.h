#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Gives way only to a blast, or falls.
class MIronBubble : public MBubble {
public:
    static MIronBubble* create() { return engine::create<MIronBubble>(); }
    bool init() override;
};
