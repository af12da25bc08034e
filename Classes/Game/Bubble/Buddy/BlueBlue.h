#pragma once

#include "engine/scene/Layer.h"

class CreateBubbleItem;

/// A freed buddy on its way to the counter of the top bar. Its looks follow the kind of level.
class BlueBlue : public engine::Layer {
public:
    static BlueBlue* create() { return engine::create<BlueBlue>(); }

    bool init() override;

    /// Swings out and up along a curve.
    void buddyWrapFly(float delay, engine::Vec2 unused = {});
    /// Cheers in its colour, then jumps.
    void buddyNormalWrapFly(float delay, int color);

    void flyAnim();

    // For callers outside this repository.
    void walkAnim() { play("walk"); }
    void normalAnim() { play("1"); }
    void cheerAnim();

private:
    void play(const std::string& timeline);
    void buddyWrapShow();
    /// The character has reached the counter.
    static void buddyWrapWalk();
    static void buddyNormalWrapWalk(int id);
    void buddyWrapFlyFinished() { removeFromParent(); }
    engine::Vec2 getCounterPosition() const;

    engine::WeakPtr<CreateBubbleItem> _item;
};
