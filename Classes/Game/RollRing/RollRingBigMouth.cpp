/*
 * Loads a scene file, then plays another of its timelines when the shot arrives, unless the file
 * failed to load.
 */
#include "Classes/Game/RollRing/RollRingBigMouth.h"

#include "Classes/Tool/CreateBubbleItem.h"

void RollRingBigMouth::onAfterCreated() {
    _item = addItem("ball_129Item", "1");
}

void RollRingBigMouth::onRingBulletEnter(const engine::Vec2&) {
    if (_item)
        _item->playAnim("1_1");
}

void RollRingBigMouth::playExplodeFx() {
    playFx("NormalEffect129", "open");
}
