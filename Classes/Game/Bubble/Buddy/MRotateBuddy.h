#pragma once

#include "Classes/Game/Bubble/Buddy/MSeatedBuddy.h"

/// The buddy about which a rotating level turns.
class MRotateBuddy : public MSeatedBuddy {
public:
    static MRotateBuddy* create() { return engine::create<MRotateBuddy>(); }
    bool init() override;

    // For callers outside this repository.
    engine::Node* getBlock() const;
};
