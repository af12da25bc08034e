#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// A coloured bubble that gives the player shots when it bursts.
class MCrossBubble : public MBubble {
public:
    static MCrossBubble* create(int id, int shots) { return engine::create<MCrossBubble>(id, shots); }
    bool init(int id, int shots);

    /// The shots that crosses have given in this turn.
    static inline int CrossAllNum = 0;

    float forceExplode(float time) override;

    // For callers outside this repository.
    int getCrossNum() const { return _shots; }
    void setCrossNum(int shots) { _shots = shots; }

private:
    int _shots = 0;
};
