#pragma once

#include "Classes/Game/RollRing/RollRingData.h"
#include "engine/scene/Node.h"

class CreateBubbleItem;

/// What fills a slot of a ring, or flies loose after a hit; drawn round its origin. `RollRingDef` makes them.
class RollRingActor : public engine::Node {
public:
    /// The index of an actor that is in no ring.
    static constexpr int kLoose = -1;

    int getID() const { return _id; }
    int getIndexInRing() const { return _indexInRing; }

    /// Builds the look, once id and index are known.
    virtual void onAfterCreated() {}
    /// The shot, at that world point, has reached this actor, or is no longer nearest to it.
    virtual void onRingBulletEnter(const engine::Vec2&) {}
    virtual void onRingBulletExit(const engine::Vec2&) {}
    virtual void playExplodeFx();

protected:
    /// Shows the scene file and starts the timeline; null when the file cannot be read.
    CreateBubbleItem* addItem(const std::string& file, const std::string& timeline);
    void playFx(const std::string& file, const std::string& timeline) const;

private:
    friend class RollRingDef;

    int _id = RingActorId::kNone;
    int _indexInRing = kLoose;
};
