#pragma once

#include "Classes/Game/Bubble/Buddy/MSeatedBuddy.h"

/// A buddy that any shot next to it frees.
class MFlyBuddy : public MSeatedBuddy {
public:
    static MFlyBuddy* create(int id) { return engine::create<MFlyBuddy>(id); }
    bool init(int id);

    float onStriked(int) override { return explode(0.1f); }

    // For callers outside this repository.
    static const char* getRandomAnim() { return "Look"; }
};
