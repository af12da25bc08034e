#pragma once

#include "Classes/Game/Bubble/Buddy/MSeatedBuddy.h"

/// A buddy in an anchor of stone, which only a blast frees.
class MStoneBuddy : public MSeatedBuddy {
public:
    static MStoneBuddy* create() { return engine::create<MStoneBuddy>(); }
    bool init() override;
};
