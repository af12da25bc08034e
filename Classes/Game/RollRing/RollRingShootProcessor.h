#pragma once

#include "Classes/Game/RollRing/RollRingBulletDelegate.h"
#include "engine/scene/Node.h"

/// Plays the ring mode on the game screen: shows the rings the launcher's flying bubble, decides what a hit does and
/// hands over to the level's end test. In a level without rings it is off stage and does nothing.
class RollRingShootProcessor : public engine::Node, public RollRingBulletDelegate {
public:
    static RollRingShootProcessor* getInstance();

    /// Puts the rings of the level, their effects and itself over a board that has been laid out.
    void hostLevel(engine::Node* battleLayer, int level);
    /// The bubble in the air; null when it has come down.
    void bindBulletToNode(engine::Node* bullet);
    void update(float dt) override;
    void onBulletCollition(RingItem* item) override;
    /// After the delay a copy of the centre's actor flies to the top bar. Answers when it arrives.
    float centrActorFlyTo(float delay);

private:
    RollRingShootProcessor();

    engine::WeakPtr<engine::Node> _bullet;
};
