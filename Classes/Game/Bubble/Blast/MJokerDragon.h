#pragma once

#include "Classes/Game/Bubble/Blast/MCombinedBubble.h"

/// The largest combined blast: a dragon crosses the screen, and then four waves sweep the board.
class MJokerDragon : public MCombinedBubble {
public:
    static MJokerDragon* create() { return engine::create<MJokerDragon>(); }
    bool init() override { return MCombinedBubble::init(BubbleId::JokerDragon); }

    /// Unlike the other blasts, it does not save the combo.
    float validate() override { return explode(0.01f); }
    void explodeEffect() override;

private:
    /// The waves that follow the show.
    void explodeEffect2() { playStageEffects(); }
    float getOvertureTime() const override { return 2.8f; }
};
