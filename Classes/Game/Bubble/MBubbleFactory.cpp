/*
 * Picks the id of the launcher's next bubble and builds the bubble from it. In ring mode
 * RollRingModule supplies both the queue and the random fallback; otherwise MMapData supplies the
 * queue and the bubble loader the fallback.
 */
#include "Classes/Game/Bubble/MBubbleFactory.h"

#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/RollRing/RollRingModule.h"

MBubbleFactory* MBubbleFactory::getInstance() {
    static auto* instance = new MBubbleFactory;
    return instance;
}

int MBubbleFactory::getBubbleID() {
    if (GameCenterController::getInstance()->getGameplayModelRing()) {
        RollRingModule* rings = RollRingModule::getInstance();
        const int queued = rings->getNextShootBubId();
        return queued == BubbleId::None ? rings->getRandomShootBubId() : queued;
    }
    const int queued = MMapData::getInstance()->getNextShootBubbleId();
    MBubLoader* loader = GameCenterController::getInstance()->getBubbleLoader();
    // Without a loader, None itself is returned, so callers must cope with it.
    return queued == BubbleId::None && loader ? loader->getBubbleIDForShooter() : queued;
}

MBubble* MBubbleFactory::getBubble() {
    // Raises a negative id to 0 before creating.
    return create(std::max(getBubbleID(), 0));
}

MBubble* MBubbleFactory::create(int id) {
    return MBubble::create(id);
}
