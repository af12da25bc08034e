#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// A coloured bubble that costs the player shots when it bursts, but not when it falls.
class MToxinBubble : public MBubble {
public:
    static MToxinBubble* create(int id, int cost) { return engine::create<MToxinBubble>(id, cost); }
    bool init(int id, int cost);

    /// The shots that poison has taken in this turn.
    static inline int ToxinAllNum = 0;
    static void takeSteps(int steps);

    float forceExplode(float time) override;
    void onItemUsed(int itemType) override;
    void setPowerState() { showHarmless(); }

    // For callers outside this repository.
    int getToxinNum() const { return _cost; }
    void setToxinNum(int cost) { _cost = cost; }

private:
    int _cost = 0;
};
