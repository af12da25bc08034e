#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Ends the level when a shot lands next to it, unless that shot is a blast.
class KillBubble : public MBubble {
public:
    static KillBubble* create() { return engine::create<KillBubble>(); }
    bool init() override;

    float onStriked(int shotId) override;
    void onItemUsed(int itemType) override;
    void setPowerState() { playItemAnim("invalid"); }

private:
    static void gameOverAnim();
    static void gameOver();
};
