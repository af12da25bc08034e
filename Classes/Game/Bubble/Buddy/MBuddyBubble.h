#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// A bubble that holds a buddy, who flies to the top bar when it bursts. It never falls: it bursts instead.
class MBuddyBubble : public MBubble {
public:
    /// A buddy in a coloured bubble.
    static MBuddyBubble* create(int id) { return engine::create<MBuddyBubble>(id); }

    MBuddyBubble();
    ~MBuddyBubble() override;
    bool init(int id);

    /// Only the effect that the kind names: a buddy has no colour burst.
    void explodeEffect() override;
    void explodeScore(float time) override;
    void dropScore(float) override {}
    float drop(float time) override { return explode(time); }
    float amx_disappear(float time) override;

    /// The scale at which the freed character starts.
    virtual float getBuddyScale() const { return 1; }
    /// Sends the character to the top bar after the delay.
    virtual void buddyDrop(float time);

    /// Pulses red until `safety`.
    void alert();
    void safety();

private:
    engine::RefPtr<engine::Sprite> _alertSprite;
};
