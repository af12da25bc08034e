#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// A dark bubble that joins no chain until the switch of its colour lights it.
class MLightBubble : public MBubble {
public:
    static MLightBubble* create(int id) { return engine::create<MLightBubble>(id); }
    bool init(int id);

    static constexpr BubbleEffect kGlow{"LightEffect"};

    void explodeEffect() override;
    void dropExplodeEffect() override;
};
