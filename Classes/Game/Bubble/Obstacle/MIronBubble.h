#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Gives way only to a blast, or falls.
class MIronBubble : public MBubble {
public:
    static MIronBubble* create() { return engine::create<MIronBubble>(); }
    bool init() override;

    /// Shows only on an iron that has been given an item.
    void playAnim(const std::string& timeline) { playItemAnim(timeline); }
};
