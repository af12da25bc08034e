#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Thaws into the colour of a chain that bursts next to it.
class MIceBubble : public MBubble {
public:
    static MIceBubble* create() { return engine::create<MIceBubble>(); }
    bool init() override;

    /// The breaking of any kind of ice.
    static constexpr BubbleEffect kThaw{"NormalEffect103", "open", "_SFX_Ice.mp3"};

    /// Gives the cell to a plain bubble of the id.
    void setID(int id) override;
};
