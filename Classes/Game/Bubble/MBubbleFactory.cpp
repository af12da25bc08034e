#include "Classes/Game/Bubble/MBubbleFactory.h"

#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Controller/MMapData.h"

MBubbleFactory* MBubbleFactory::getInstance() {
    static auto* instance = new MBubbleFactory;
    return instance;
}

int MBubbleFactory::getBubbleID() {
    const int queued = MMapData::getInstance()->getNextShootBubbleId();
    MBubLoader* loader = GameCenterController::getInstance()->getBubbleLoader();
    return queued == BubbleId::None && loader ? loader->getBubbleIDForShooter() : queued;
}

MBubble* MBubbleFactory::getBubble() {
    return create(std::max(getBubbleID(), 0));
}

MBubble* MBubbleFactory::create(int id) {
    return MBubble::create(id);
}
