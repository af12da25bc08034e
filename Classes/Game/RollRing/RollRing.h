#pragma once

#include "Classes/Game/RollRing/RingItem.h"

/// A ring of slots that touch each other and circle its origin, staying upright.
class RollRing : public engine::Node {
public:
    static float worldScaleOf(const engine::Node& node);

    /// A count of 1 gives a centre that stands still; counts from 2 to 4 give no slots.
    void setup(const RollRingData* data);
    void update(float dt) override;

    /// From the origin to the middle of a slot; 0 for a centre.
    float getRadius() const { return _radius; }
    /// Counter-clockwise.
    const std::vector<engine::RefPtr<RingItem>>& getItems() const { return _items; }
    int countActors() const;
    /// The slot and those joined to it, either way round, by actors of its id; empty for a gap.
    std::vector<RingItem*> findRun(int index) const;

    // For callers outside this repository.
    void onBulletCollitionEnter(const RingItemCollitionInfo&) {}
    void onBulletCollitionExit(const RingItemCollitionInfo&) {}

private:
    std::vector<engine::RefPtr<RingItem>> _items;
    /// Of slot 0, in degrees.
    float _angle = 0;
    float _radius = 0;
    float _speed = 0;
};
