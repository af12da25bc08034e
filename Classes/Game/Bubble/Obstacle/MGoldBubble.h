#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// An anchor that joins any chain, cracks at the first burst and goes at the second.
class MGoldBubble : public MBubble {
public:
    static MGoldBubble* create() { return engine::create<MGoldBubble>(); }
    bool init() override;

    void setBubbleForNextId() override;
    void explodeEffect() override;

private:
    bool _cracked = false;
};
