#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// A coloured bubble with a list of colours to go through. One of the dark family joins no chain until it is lit.
class MChangeBubble : public MBubble {
public:
    static MChangeBubble* create(int id, std::span<const int> changeIds) {
        return engine::create<MChangeBubble>(id, changeIds);
    }
    bool init(int id, std::span<const int> changeIds);

    std::span<const int> getChangeIds() const override { return _changeIds; }

    // For callers outside this repository.
    /// Takes the colour that follows its own in the list.
    void changeColor();

private:
    std::vector<int> _changeIds;
};

using MChangeLightBubble = MChangeBubble;
