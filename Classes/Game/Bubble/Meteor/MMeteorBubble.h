#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Opens when it goes off and shoots three bubbles near it.
class MMeteorBubble : public MBubble {
public:
    static MMeteorBubble* create() { return engine::create<MMeteorBubble>(); }
    bool init() override;

    float onStriked(int shotId) override;
    float forceExplode(float time) override;

private:
    bool _fired = false;
};
