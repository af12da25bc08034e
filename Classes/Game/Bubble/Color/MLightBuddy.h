#pragma once

#include "Classes/Game/Bubble/Buddy/MBuddyBubble.h"

/// A buddy in the dark, who joins no chain until the switch of its colour lights it.
class MLightBuddy : public MBuddyBubble {
public:
    static MLightBuddy* create(int id) { return engine::create<MLightBuddy>(id); }
    using MBubble::init;
    bool init(int id);
};
