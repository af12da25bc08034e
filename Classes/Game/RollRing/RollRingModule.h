#pragma once

#include "Classes/Game/RollRing/RollRing.h"
#include "Classes/Game/RollRing/RollRingBulletDelegate.h"

#include <deque>
#include <set>

/// The rings of a level of the ring mode: tells its delegate when the shot reaches an actor, and knows which colours
/// are worth loading and when the level is cleared. Shots are tested in the world, so its host may place and scale it.
class RollRingModule : public engine::Node {
public:
    static RollRingModule* getInstance();

    /// Moves to a new host, without the rings, the loose actors and the shot of the last one.
    void attachTo(engine::Node* host, int z, RollRingBulletDelegate* delegate);
    /// A level that the table lacks has no rings and no queue.
    void loadLevel(int level);
    /// Ring 0 is the centre.
    RollRing* getRing(int index) const { return _rings.at(index); }
    int getRingCnt() const { return static_cast<int>(_rings.size()); }
    void update(float dt) override;

    void setBulletRadius(float radius) { _bulletRadius = radius; }
    void setBulletPos(const engine::Vec2& worldPoint) { _bulletPos = worldPoint; }
    const engine::Vec2& getBulletPos() const { return _bulletPos; }
    void setBulletDelegate(RollRingBulletDelegate* delegate) { _delegate = delegate; }

    /// Takes the next id out of the level's queue; -1 when that is used up.
    int getNextShootBubId();
    /// Adds the colours that a shot can reach: those from the outside down to the first ring without a gap.
    void staticsCanExitsBubIds(std::set<int>& ids) const;
    /// One of those colours; -1 when there is none.
    int getRandomShootBubId() const;
    /// Whether the level is cleared, which is when the ring round the centre is empty.
    bool validateIsGameOver() const;

    // For callers outside this repository.
    int getLevel() const { return _level; }
    float getBulletRadius() const { return _bulletRadius; }
    /// Appends the filled slots that a shot along the ray would touch; answers whether the list holds any.
    bool raycast(const engine::Vec2& origin, const engine::Vec2& direction, std::vector<RingItem*>& items,
                 bool nearestFirst) const;

private:
    static constexpr float kDefaultBulletRadius = 1;

    RingItem* findNearestReached() const;

    std::vector<engine::RefPtr<RollRing>> _rings;
    float _bulletRadius = kDefaultBulletRadius;
    engine::Vec2 _bulletPos;
    engine::WeakPtr<RollRingBulletDelegate> _delegate;
    int _level = 0;
    std::deque<int> _shooterQueue;
};
