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

    static bool isCanPrint(int shotId) { return shotId != BubbleId::Rainbow; }

    // For callers outside this repository.
    /// Whether a shot or a neighbouring artist has asked it to paint.
    bool getIsDelayStrike() const { return _asked; }
    void setIsDelayStrike(bool asked) { _asked = asked; }

private:
    void flyAway();
    /// Starts painting after the delay, unless it has been asked before.
    void delayStrike(int id, float delay);
    /// Paints its neighbours and itself.
    void onAfterExplodeStrike2(int id);

    bool _asked = false;
};
