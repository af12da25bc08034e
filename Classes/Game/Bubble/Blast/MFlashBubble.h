#pragma once

#include "Classes/Game/Bubble/Blast/MPowerBubble.h"

/// Sweeps its row, but for what chains hold.
class MFlashBubble : public MPowerBubble {
public:
    static MFlashBubble* create() { return engine::create<MFlashBubble>(); }
    bool init() override;

    static constexpr std::array<float, 12> animFlashTimeList{0,      0.057f, 0.114f, 0.171f, 0.228f, 0.285f,
                                                             0.342f, 0.399f, 0.456f, 0.513f, 0.57f,  0.627f};
    static BubbleList getFlashExplodeBubbles(engine::Vec2 cell, float base);

    float forceExplode(float time) override;
    void explodeEffect() override;
    void dropExplodeEffect() override;

    // For callers outside this repository.
    /// Falls in the physics layer.
    void dropFlashBubble();
};
