#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Takes three shots from the player every third turn that it spends near the bottom of the board.
class MTimePoisonBubble : public MBubble {
public:
    static MTimePoisonBubble* create() { return engine::create<MTimePoisonBubble>(); }
    bool init() override;

    void takeTurn(TurnPhase phase) override;
    void playEnterAnim() override;
    void setNum(int turns);

    // For callers outside this repository.
    int getNum() const { return _turnsLeft; }
    static void playAnimMusic();

private:
    static constexpr int kPeriod = 3;

    void countTimeLogic() { _armed = hasScrolledIn() && isNearBottom(); }
    void countTimeLogicRun();
    /// Takes the shots, and flies to their counter.
    void animationStart();
    void showCount() { playItemAnim(std::to_string(kPeriod + 1 - _turnsLeft)); }

    int _turnsLeft = kPeriod;
    bool _armed = false;
};
