/*
 * Builds the rings of a level and tests one circle, the shot, against their filled slots. attachTo
 * empties the node for a new host, loadLevel fills it, and setBulletPos moves the circle between
 * updates. Each update tells a slot when the shot enters or leaves it and passes an entry on to
 * the delegate, which may change the rings. The queries read the slots as they stand at that
 * moment.
 */
#include "Classes/Game/RollRing/RollRingModule.h"

#include "Classes/Game/RollRing/RollRingConfig.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"

#include <algorithm>
#include <limits>
#include <utility>

using namespace engine;

RollRingModule* RollRingModule::getInstance() {
    static auto* instance = new RollRingModule;
    return instance;
}

void RollRingModule::attachTo(Node* host, int z, RollRingBulletDelegate* delegate) {
    removeFromParent();
    removeAllChildren();
    _rings.clear();
    // A radius set for the last host does not carry over.
    _bulletRadius = kDefaultBulletRadius;
    _bulletPos = {};
    _delegate = delegate;
    host->addChild(this, z);
}

void RollRingModule::loadLevel(int level) {
    // The member is already empty while the old rings leave the tree; the temporary list keeps
    // them alive for the loop.
    for (RollRing* ring : std::exchange(_rings, {}))
        ring->removeFromParent();
    _level = level;
    _shooterQueue.clear();
    const RollRingMapData* data = RollRingConfig::getInstance()->getData(level);
    if (!data)
        return log::warn("The ring mode has no level %d", level);

    _shooterQueue.assign(data->shooterQueue.begin(), data->shooterQueue.end());
    for (const RollRingData& ringData : data->rings) {
        auto* ring = engine::create<RollRing>();
        ring->setup(&ringData);
        ring->setScale(ringData.scale);
        addChild(ring, ringData.zOrder);
        _rings.emplace_back(ring);
    }
    scheduleUpdate();
}

RingItem* RollRingModule::findNearestReached() const {
    RingItem* nearest = nullptr;
    float shortest = std::numeric_limits<float>::infinity();
    for (const RollRing* ring : _rings) {
        for (RingItem* item : ring->getItems()) {
            if (!item->getActor())
                continue;
            const float distance = item->getWorldPosition().distance(_bulletPos);
            // A slot of radius 30 and a shot of radius 1 touch up to a distance of 31. On a tie
            // the slot found first stays, which is the one further in.
            if (distance < shortest && distance <= item->getWorldRadius() + _bulletRadius) {
                nearest = item;
                shortest = distance;
            }
        }
    }
    return nearest;
}

void RollRingModule::update(float) {
    // The reference keeps the slot alive through the callbacks below.
    const RefPtr<RingItem> nearest = findNearestReached();
    for (const RollRing* ring : _rings) {
        for (RingItem* item : ring->getItems()) {
            // Leaving comes before entering, so a shot that passes straight from one slot to the
            // next ends the first contact before it starts the second.
            if (item != nearest && item->isBulletInside()) {
                item->setBulletInside(false);
                item->onBulletCollitionExit({_bulletPos});
            }
        }
    }

    if (!nearest || nearest->isBulletInside())
        return;
    nearest->setBulletInside(true);
    nearest->onBulletCollitionEnter({_bulletPos});
    if (_delegate)
        _delegate->onBulletCollition(nearest);
}

int RollRingModule::getNextShootBubId() {
    if (_shooterQueue.empty())
        return RingActorId::kNone;
    const int id = _shooterQueue.front();
    _shooterQueue.pop_front();
    return id;
}

void RollRingModule::staticsCanExitsBubIds(std::set<int>& ids) const {
    // Stops before ring 0, so the centre's id is never offered. At the start of level 2 the outer
    // ring has gaps and adds only the big mouth, the next is full of 2 and ends the walk, and the
    // result is 2 alone.
    for (int index = getRingCnt() - 1; index > 0; --index) {
        const RollRing* ring = _rings[index];
        for (const RingItem* item : ring->getItems()) {
            if (const RollRingActor* actor = item->getActor())
                ids.insert(actor->getID());
        }
        // A ring without slots would otherwise pass for a full one, with 0 actors in 0 slots.
        if (!ring->getItems().empty() && ring->countActors() == std::ssize(ring->getItems()))
            break;
    }
    ids.erase(RingActorId::kBigMouth);
}

int RollRingModule::getRandomShootBubId() const {
    std::set<int> ids;
    staticsCanExitsBubIds(ids);
    if (ids.empty())
        return RingActorId::kNone;
    // The set holds each id once, so the number of bubbles of a colour has no weight.
    return *std::next(ids.begin(), Random::shared().below(static_cast<int>(ids.size())));
}

// Without a ring 1, as after a failed load, the level does not count as cleared.
bool RollRingModule::validateIsGameOver() const {
    return getRingCnt() >= 2 && _rings[1]->countActors() == 0;
}

bool RollRingModule::raycast(const Vec2& origin, const Vec2& direction, std::vector<RingItem*>& items,
                             bool nearestFirst) const {
    // With unit length, dot is the distance along the ray and cross the distance from its line.
    // For the direction (0, 5) and an offset of (20, 300) they are 300 and 20.
    const Vec2 along = direction.normalized();
    for (const RollRing* ring : _rings) {
        for (RingItem* item : ring->getItems()) {
            const Vec2 offset = item->getWorldPosition() - origin;
            if (item->getActor() && offset.dot(along) >= 0 &&
                std::abs(offset.cross(along)) <= item->getWorldRadius() + _bulletRadius)
                items.push_back(item);
        }
    }
    if (nearestFirst)
        std::ranges::sort(items, {}, [&](const RingItem* item) { return item->getWorldPosition().distance(origin); });
    return !items.empty();
}
