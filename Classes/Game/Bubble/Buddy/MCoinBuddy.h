#pragma once

#include "Classes/Game/Bubble/Buddy/MSeatedBuddy.h"

/// A buddy in thin air: it is freed by a shot that passes through it.
class MCoinBuddy : public MSeatedBuddy {
public:
    static MCoinBuddy* create() { return engine::create<MCoinBuddy>(); }
    bool init() override;

    void setCrossedByAim(bool crossed) override { setBuddyOpcity(crossed ? kOpacityUnderAim : 255); }
    void setBuddyOpcity(float opacity);
};
