#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Stands, unseen, in a cell that a multi-cell bubble covers. It goes only with that bubble.
class MHideBubble : public MBubble {
public:
    static MHideBubble* create(int headIndex) { return engine::create<MHideBubble>(headIndex); }
    bool init(int headIndex);

    int getHeadIndex() const override { return _headIndex; }
    float explode(float time) override { return time; }
    float drop(float time) override { return time; }

private:
    int _headIndex = -1;
};
