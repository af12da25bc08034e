#pragma once

#include "Classes/Game/RollRing/RollRingActor.h"

class RollRing;

struct RingItemCollitionInfo {
    /// Where the shot is, in the world.
    engine::Vec2 point;
};

/// One slot of a ring, which holds an actor or is a gap.
class RingItem : public engine::Node {
public:
    void setup(RollRing* ring, float itemRadius);
    RollRing* getRing() const { return _ring; }
    /// The radius of the slot as it is on screen.
    float getWorldRadius() const;

    /// The slot stays a gap for an id that no actor has.
    void createActor(int id, int indexInRing);
    RollRingActor* getActor() const { return _actor; }
    void deleteActor();

    /// Whether this is the nearest of the slots that the shot has reached.
    bool isBulletInside() const { return _bulletInside; }
    void setBulletInside(bool inside) { _bulletInside = inside; }
    void onBulletCollitionEnter(const RingItemCollitionInfo& info);
    void onBulletCollitionExit(const RingItemCollitionInfo& info);

    // For callers outside this repository.
    /// Makes the slot a gap, but leaves the actor in sight.
    void moveActor2Wastebin();

private:
    engine::WeakPtr<RollRing> _ring;
    engine::RefPtr<RollRingActor> _actor;
    engine::Node* _wastebin = nullptr;
    float _itemRadius = 0;
    bool _bulletInside = false;
};
