/*
 * Keeps the actor of one ring slot and passes the shot's entering and leaving on to it; a gap
 * ignores both. `setup` has to run first, as it makes the node that takes discarded actors.
 */
#include "Classes/Game/RollRing/RingItem.h"

#include "Classes/Game/RollRing/RollRing.h"
#include "Classes/Game/RollRing/RollRingDef.h"

#include <utility>

using namespace engine;

void RingItem::setup(RollRing* ring, float itemRadius) {
    _ring = ring;
    _itemRadius = itemRadius;
    _wastebin = Node::create();
    addChild(_wastebin);
}

float RingItem::getWorldRadius() const {
    return _itemRadius * RollRing::worldScaleOf(*this);
}

void RingItem::createActor(int id, int indexInRing) {
    RollRingActor* actor = RollRingDef::getInstance()->createActor(id, indexInRing);
    // An unknown id returns before `deleteActor`, so an actor already in the slot survives.
    if (!actor)
        return;
    deleteActor();
    _actor = actor;
    addChild(actor);
}

void RingItem::deleteActor() {
    if (!_actor)
        return;
    // The slot is a gap before the removal runs, while the returned pointer keeps the actor alive
    // until the statement ends.
    std::exchange(_actor, nullptr)->removeFromParent();
    _bulletInside = false;
}

void RingItem::moveActor2Wastebin() {
    if (!_actor)
        return;
    _actor->removeFromParentAndCleanup(false);
    _wastebin->addChild(std::exchange(_actor, nullptr));
}

void RingItem::onBulletCollitionEnter(const RingItemCollitionInfo& info) {
    if (_actor)
        _actor->onRingBulletEnter(info.point);
}

void RingItem::onBulletCollitionExit(const RingItemCollitionInfo& info) {
    if (_actor)
        _actor->onRingBulletExit(info.point);
}
