#pragma once

#include "Classes/Game/Bubble/Blast/MPowerBubble.h"

/// Sets off several fires, bombs, snakes and flashes in stages; `planCombinedBlast` says which.
class MCombinedBubble : public MPowerBubble {
public:
    static MCombinedBubble* create(int id) { return engine::create<MCombinedBubble>(id); }
    bool init(int id);

    float forceExplode(float time) override;
    void explodeEffect() override { playStageEffects(); }
    void playEnterAnim() override { playItemAnim(std::to_string(getID())); }

protected:
    void playStageEffects();
    /// Seconds by which every stage is put off.
    virtual float getOvertureTime() const { return 0; }
};

/// A combined kind by its name.
template <int Id>
struct CombinedKind {
    static MCombinedBubble* create() { return MCombinedBubble::create(Id); }
};

using MThreeFire = CombinedKind<BubbleId::ThreeFire>;
using MFireSnake = CombinedKind<BubbleId::FireSnake>;
using MFireFlash = CombinedKind<BubbleId::FireFlash>;
using MThreeBombSnake = CombinedKind<BubbleId::ThreeBombSnake>;
using MThreeBombFlash = CombinedKind<BubbleId::ThreeBombFlash>;
using MFlashSnake = CombinedKind<BubbleId::FlashSnake>;
using MFireBombSnake = CombinedKind<BubbleId::FireBombSnake>;
using MFireBombFlash = CombinedKind<BubbleId::FireBombFlash>;
using MFireSnakeFlash = CombinedKind<BubbleId::FireSnakeFlash>;
using MBombSnakeFlash = CombinedKind<BubbleId::BombSnakeFlash>;
