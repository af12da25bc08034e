#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// An anchor that shots wear down: a fresh one takes two, a worn one bursts at the next.
class MSkyBubble : public MBubble {
public:
    static MSkyBubble* create(int id) { return engine::create<MSkyBubble>(id); }
    bool init(int id);

    float onStriked(int shotId) override;
    float drop(float time) override { return time; }
};
