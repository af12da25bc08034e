#pragma once

#include "Classes/Game/Bubble/Buddy/MBuddyBubble.h"

/// A buddy that shoots three bubbles near it as it is freed.
class MMeteorBuddy : public MBuddyBubble {
public:
    static MMeteorBuddy* create() { return engine::create<MMeteorBuddy>(); }
    bool init() override;

    float onStriked(int shotId) override;
    float forceExplode(float time) override;
    void explodeEffect() override;
};
