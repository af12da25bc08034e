#pragma once

#include "Classes/Game/Bubble/Buddy/MBuddyBubble.h"

/// A frozen buddy: it thaws into a buddy of the colour that bursts next to it.
class MIceBuddy : public MBuddyBubble {
public:
    static MIceBuddy* create() { return engine::create<MIceBuddy>(); }
    bool init() override;

    /// Gives the cell to a coloured buddy of the id.
    void setID(int id) override;
    void buddyDrop(float time) override;
};
