#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// A plain bubble whose colour is drawn from those of the level when the level is built.
class MBubble_RandomNormalColor : public MBubble {
public:
    static MBubble_RandomNormalColor* create() { return engine::create<MBubble_RandomNormalColor>(); }
    bool init() override;

    static int getRandomIDForBubble();
};
