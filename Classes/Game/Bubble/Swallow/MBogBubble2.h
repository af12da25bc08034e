#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Swallows every shot that stays next to it, but for a rainbow.
class MBogBubble2 : public MBubble {
public:
    static MBogBubble2* create() { return engine::create<MBogBubble2>(); }
    bool init() override;

    bool isSwallow(int shotId) const { return shotId != BubbleId::Rainbow; }
    /// Has swallowed a shot that landed there.
    void playAnim(engine::Vec2 shotPosition, int shotId);
};
