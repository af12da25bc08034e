#pragma once

#include "Classes/Game/Bubble/Buddy/MSeatedBuddy.h"

/// A buddy in iron, freed by a blast or by cutting it off.
class MIronBuddy : public MSeatedBuddy {
public:
    static MIronBuddy* create() { return engine::create<MIronBuddy>(); }
    bool init() override;
};
