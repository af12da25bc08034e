#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Flies off when a shot stays next to it, and leaves its cell and its neighbours painted in the colour of that shot.
class MArtistBubble : public MBubble {
public:
    static MArtistBubble* create() { return engine::create<MArtistBubble>(); }
    bool init() override;

    float onAfterExplodeStrike(int shotId) override;
    float drop(float time) override { return isExplode() ? time : MBubble::drop(time); }
    void dropEffect() override { flyAway(); }
    float amx_disappear_drop(float time) override;

private:
    void flyAway();
    /// Starts painting after the delay, unless it has been asked before.
    void delayStrike(int id, float delay);
    void paintAround(int id);

    bool _asked = false;
};
