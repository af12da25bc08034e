#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// What sets a power bubble off, and when.
struct PowerKind {
    enum class Trigger {
        None,        ///< only a blast that reaches it
        Strike,      ///< any shot that lands next to it
        StayingShot, ///< a shot that has been judged and is still there
    };

    BubbleKind look;
    Trigger trigger = Trigger::None;
    /// Seconds to the blast when it is the shot itself, and when a shot triggers it.
    float shotDelay = 0.01f;
    float triggerDelay = 0.01f;
    /// Whether an item makes it, so that it scores as a power shot when fired.
    bool scoresAsItem = false;
};

/// The base of the bubbles that destroy others when they go off. A kind adds its blast as `forceExplode`.
class MPowerBubble : public MBubble {
public:
    MBubble* copy() override;
    float validate() override;
    float onStriked(int shotId) override;
    float onAfterExplodeStrike(int shotId) override;
    void explodeScore(float time) override { scoreAsPowerShot(time); }

protected:
    bool initWithPower(int id, const PowerKind& power);
    /// Takes the bubble off the board and clears the marks for its searches; answers its cell.
    engine::Vec2 beginBlast(float time);
    static void playBlastSound();
    static void shakeScreen();

private:
    const PowerKind* _power = nullptr;
};
