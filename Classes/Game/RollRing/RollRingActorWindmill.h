#pragma once

#include "Classes/Game/RollRing/RollRingActor.h"

/// The buddy at the centre, which the level is about. Shots pass it.
class RollRingActorWindmill : public RollRingActor {
public:
    void onAfterCreated() override { addItem("ball_1100Item", "normal"); }
    void playExplodeFx() override {}
};
