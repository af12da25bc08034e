#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// A coloured bubble that joins chains only while it is open.
class MLockBubble : public MBubble {
public:
    static MLockBubble* create(int id) { return engine::create<MLockBubble>(id); }
    bool init(int id);

    bool isChained(int chainId) const override { return isOpen() && MBubble::isChained(chainId); }
    void explodeEffect() override;
    /// A lock vanishes where it hangs.
    float dropEffect(float time) override { return time; }

    // For callers outside this repository.
    /// Opens a closed lock and closes an open one.
    void changeState();

private:
    void changeToClose() { setID(BubbleId::LockClosed + BubbleId::colorOf(getID())); }
    void changeToOpen() { setID(BubbleId::LockOpen + BubbleId::colorOf(getID())); }
    bool isOpen() const { return isLockOpenBubble(getID()); }
};
