#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// A coloured bubble in a second skin: its first burst leaves a plain bubble, unless a flash cuts through both.
class MDoubleNormalBubble : public MBubble {
public:
    static MDoubleNormalBubble* create(int id) { return engine::create<MDoubleNormalBubble>(id); }
    bool init(int id);

    float forceExplode(float time) override;
    float explodeFlash(float time) override;
    void explodeEffect() override;
    void explodeScore(float time) override;
    float getExplodeEffectTime() const override { return isDouble() ? 0.4f : MBubble::getExplodeEffectTime(); }
    void dropExplodeEffect() override;

    // For callers outside this repository.
    void setPowerState() { showHarmless(); }

private:
    bool isDouble() const { return isDoubleNormalBubble(getID()); }
    void changeState();
};
