#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// When it goes off, every dark bubble of its colour turns into its lit counterpart, from the bottom of the board up.
class MLightSwitchBubble : public MBubble {
public:
    static MLightSwitchBubble* create(int id) { return engine::create<MLightSwitchBubble>(id); }
    bool init(int id);

    float onStriked(int) override { return explode(0.1f); }
    float forceExplode(float time) override;
    void explodeEffect() override;
    void dropExplodeEffect() override {}
    void playEnterAnim() override;
    bool isSwitchBubbleMember(int id) const { return BubbleId::colorOf(id) == BubbleId::colorOf(getID()); }
};
