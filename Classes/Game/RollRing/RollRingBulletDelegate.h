#pragma once

class RingItem;

/// Decides what a shot does to the rings.
class RollRingBulletDelegate {
public:
    virtual ~RollRingBulletDelegate() = default;

    /// Called once, in the frame in which the item becomes the nearest that the shot has reached. It has an actor.
    virtual void onBulletCollition(RingItem* item) = 0;
};
