/*
 * Lets ring actors show a scene file as a child and play a burst where they stand.
 */
#include "Classes/Game/RollRing/RollRingActor.h"

#include "Classes/Game/RollRing/RollRingFxPlayer.h"
#include "Classes/Tool/CreateBubbleItem.h"

void RollRingActor::playExplodeFx() {
    playFx("NormalEffect0", "0");
}

CreateBubbleItem* RollRingActor::addItem(const std::string& file, const std::string& timeline) {
    CreateBubbleItem* item = CreateBubbleItem::LoadFromSBXI(file);
    if (item) {
        addChild(item);
        item->playAnim(timeline);
    }
    return item;
}

// The burst is handed to the effect player, so it plays on when this actor is deleted.
void RollRingActor::playFx(const std::string& file, const std::string& timeline) const {
    RollRingFxPlayer::getInstance()->playAnimation(file, timeline, getWorldPosition());
}
