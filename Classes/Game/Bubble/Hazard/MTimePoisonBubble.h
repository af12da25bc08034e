#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Takes three shots from the player every third turn that it spends near the bottom of the board. Coming back
/// into view sets it back by a turn.
class MTimePoisonBubble : public MBubble {
public:
    static MTimePoisonBubble* create() { return engine::create<MTimePoisonBubble>(); }
    bool init() override;

    void takeTurn(TurnPhase phase) override;
    void playEnterAnim() override;
    int getNum() const { return _turnsLeft; }
    void setNum(int turns);
    static void playAnimMusic();

private:
    static constexpr int kPeriod = 3;

    void countTimeLogic();
    void countTimeLogicRun();
    /// Takes the shots, and flies to their counter.
    void animationStart();
    void showCount(int turnsLeft) { playItemAnim(std::to_string(kPeriod + 1 - turnsLeft)); }

    int _turnsLeft = kPeriod;
    bool _armed = false;
    bool _wasInView = true;
};
