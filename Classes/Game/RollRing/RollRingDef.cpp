/*
 * Picks the class for an id and fills in the new actor before handing it out.
 */
#include "Classes/Game/RollRing/RollRingDef.h"

#include "Classes/Game/RollRing/RollRingActorNormal.h"
#include "Classes/Game/RollRing/RollRingActorWindmill.h"
#include "Classes/Game/RollRing/RollRingBigMouth.h"

using namespace engine;

namespace {

RollRingActor* createKind(int id) {
    switch (id) {
    case RingActorId::kBigMouth: return create<RollRingBigMouth>();
    case RingActorId::kWindmill: return create<RollRingActorWindmill>();
    // The ids 0 to 6 share one class; an id not listed here, such as -1 for a gap, gives null.
    default: return id >= 0 && id < RingActorId::kColorCount ? create<RollRingActorNormal>() : nullptr;
    }
}

} // namespace

RollRingDef* RollRingDef::getInstance() {
    static auto* instance = new RollRingDef;
    return instance;
}

RollRingActor* RollRingDef::createActor(int id, int indexInRing) const {
    RollRingActor* actor = createKind(id);
    if (!actor)
        return nullptr;
    actor->_id = id;
    actor->_indexInRing = indexInRing;
    // Runs last, because a plain bubble reads its id here to choose its picture.
    actor->onAfterCreated();
    return actor;
}
