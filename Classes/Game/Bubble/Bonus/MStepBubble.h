#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Gives the player shots when a shot lands next to it.
class MStepBubble : public MBubble {
public:
    static MStepBubble* create(int id, int shots) { return engine::create<MStepBubble>(id, shots); }
    bool init(int id, int shots);

    static inline int m_stepNum = 0;

    float onStriked(int) override { return explode(0); }
    float forceExplode(float time) override;
};
