#pragma once

#include "Classes/Game/Bubble/Buddy/MBuddyBubble.h"

/// A buddy in an anchor that shots wear down: a fresh one takes two, a worn one opens at the next.
class MSkyBuddy : public MBuddyBubble {
public:
    static MSkyBuddy* create(int id) { return engine::create<MSkyBuddy>(id); }
    bool init(int id);

    float onStriked(int shotId) override;
};
