#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Bursts when a shot lands next to it. It carries an item, which nothing hands out.
class MToolBubble : public MBubble {
public:
    static MToolBubble* create(int itemId, int range) { return engine::create<MToolBubble>(itemId, range); }
    bool init(int itemId, int range);

    float onStriked(int) override { return explode(0); }
    int getItemId() const { return _itemId; }
    int getRange() const { return _range; }

private:
    int _itemId = 0;
    int _range = 0;
};
