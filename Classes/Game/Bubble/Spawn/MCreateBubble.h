#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Spits a bubble into a free cell near it after every shot, while it is in view and near the bottom of the board.
class MCreateBubble : public MBubble {
public:
    static MCreateBubble* create() { return engine::create<MCreateBubble>(); }
    bool init() override;

    void takeTurn(TurnPhase phase) override;
    void createNewBubble();
    void onItemUsed(int itemType) override;
    void setPowerState() { playItemAnim("invalid"); }
};
