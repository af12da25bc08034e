/*
 * Keeps one node that loads, places and plays bursts, and is carried from host to host.
 */
#include "Classes/Game/RollRing/RollRingFxPlayer.h"

#include "Classes/Tool/CreateBubbleItem.h"

using namespace engine;

RollRingFxPlayer* RollRingFxPlayer::getInstance() {
    static auto* instance = new RollRingFxPlayer;
    return instance;
}

void RollRingFxPlayer::attachTo(Node* host, int z) {
    removeFromParent();
    removeAllChildren();
    host->addChild(this, z);
}

void RollRingFxPlayer::playAnimation(const std::string& file, const std::string& timeline, const Vec2& worldPosition) {
    CreateBubbleItem* effect = CreateBubbleItem::LoadFromSBXI(file);
    if (!effect)
        return;
    addChild(effect);
    // The host may be placed and scaled, so the world point is converted to this node's own space.
    effect->setPosition(convertToNodeSpace(worldPosition));
    effect->playAnim(timeline, {}, true);
}
