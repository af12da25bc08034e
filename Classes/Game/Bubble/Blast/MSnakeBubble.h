/*
 * Declares the column blast and its timing; the search is static, so it needs only a cell and no
 * bubble.
 */
#pragma once

#include "Classes/Game/Bubble/Blast/MPowerBubble.h"

/// Burns its way six rows straight up.
class MSnakeBubble : public MPowerBubble {
public:
    static MSnakeBubble* create() { return engine::create<MSnakeBubble>(); }
    bool init() override;

    // Seconds from the start of the blast; the steps widen from 5 / 30 to 15 / 30.
    static constexpr std::array animSnakeTimeList{0.0f,       5.0f / 30,  11.0f / 30, 17.0f / 30,
                                                  25.0f / 30, 35.0f / 30, 50.0f / 30};
    static BubbleList getSnakeExplodeBubbles(engine::Vec2 cell, float base);

    float forceExplode(float time) override;
};
