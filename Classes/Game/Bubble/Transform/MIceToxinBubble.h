#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Thaws into poison of the colour of a chain that bursts next to it.
class MIceToxinBubble : public MBubble {
public:
    static MIceToxinBubble* create() { return engine::create<MIceToxinBubble>(); }
    bool init() override;

    // For callers outside this repository.
    /// Gives the cell to a poison bubble of the id.
    void changeState(int id);
};
