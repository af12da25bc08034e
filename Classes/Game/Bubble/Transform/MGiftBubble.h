#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Opens, at a burst next to it or a blast, into the bubble that it holds. An empty one leaves its cell empty.
class MGiftBubble : public MBubble {
public:
    static MGiftBubble* create(int contentId) { return engine::create<MGiftBubble>(contentId); }
    bool init(int contentId);

    void putBubbleForNextId() override;
    float forceExplode(float time) override;
    float drop(float time) override { return isExplode() ? time : MBubble::drop(time); }

private:
    void open();

    int _contentId = BubbleId::None;
};
