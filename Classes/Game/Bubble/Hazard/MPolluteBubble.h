#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// A shot that stays next to it becomes one too.
class MPolluteBubble : public MBubble {
public:
    static MPolluteBubble* create() { return engine::create<MPolluteBubble>(); }
    bool init() override;
};
