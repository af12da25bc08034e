#pragma once

#include "Classes/Game/Bubble/Blast/MPowerBubble.h"

/// As a shot it takes every chain that it touches: a spark flies to each member, and all go when the last is hit.
class MRainbowBubble : public MPowerBubble {
public:
    static MRainbowBubble* create() { return engine::create<MRainbowBubble>(); }
    bool init() override;

    float validate() override;

private:
    float sendSparks(BubbleList targets);
    /// Sends a spark at `time`, and moves that on to when the target has changed.
    void handleAnim(MBubble* target, engine::Vec2 start, float& time);
    void settle(MBubble* member, float time);
    void fadeArrivalEffects();

    std::vector<engine::WeakPtr<CreateBubbleItem>> _arrivalEffects;
};
