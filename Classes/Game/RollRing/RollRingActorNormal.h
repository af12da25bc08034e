#pragma once

#include "Classes/Game/RollRing/RollRingActor.h"

/// A plain bubble of the colour that is its id.
class RollRingActorNormal : public RollRingActor {
public:
    void onAfterCreated() override;
    void playExplodeFx() override;
};
