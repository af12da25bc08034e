#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Spikes: while they are open they take every shot that stays next to them.
class MStabBubble : public MBubble {
public:
    static MStabBubble* create(int id) { return engine::create<MStabBubble>(id); }
    using MBubble::init;
    bool init(int id);

    bool isSwallow(int) const { return isOpen(); }
    /// Has taken a shot that landed at that point of the screen.
    void playAnim(engine::Vec2 shotScreenPosition, int shotId);

    // For callers outside this repository.
    /// Opens closed spikes and closes open ones.
    void changeState();

private:
    void toClose() { setID(BubbleId::SpikesClosed); }
    void toOpen() { setID(BubbleId::SpikesOpen); }
    bool isOpen() const { return getID() == BubbleId::SpikesOpen; }
};
