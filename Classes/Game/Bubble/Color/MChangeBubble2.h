#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Takes another colour of the board after every shot, while it is on screen.
class MChangeBubble2 : public MBubble {
public:
    static MChangeBubble2* create() { return engine::create<MChangeBubble2>(); }
    bool init() override;

    void takeTurn(TurnPhase phase) override;
    void changeColor();
    void playEnterAnim() override { playItemAnim(std::to_string(BubbleId::Change2 + _color)); }

private:
    void changeColorAnim();

    int _color = 0;
};
