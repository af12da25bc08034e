/*
 * Declares a slot actor that remembers its scene item weakly, because the item hangs under it as a
 * child.
 */
#pragma once

#include "Classes/Game/RollRing/RollRingActor.h"

/// Swallows every shot that reaches it.
class RollRingBigMouth : public RollRingActor {
public:
    void onAfterCreated() override;
    void onRingBulletEnter(const engine::Vec2& bullet) override;
    void playExplodeFx() override;

private:
    engine::WeakPtr<CreateBubbleItem> _item;
};
