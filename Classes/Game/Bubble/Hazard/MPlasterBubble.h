#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Counts down while it is in view, then overgrows one bubble below it and dies. Overgrowing a buddy loses the level.
class MPlasterBubble : public MBubble {
public:
    static MPlasterBubble* create() { return engine::create<MPlasterBubble>(); }
    bool init() override;

    /// Puts a new plaster in the victim's place.
    static void overgrow(MBubble* victim);
    /// Puts a dead plaster in the buddy's place and fails the level.
    static void smother(MBubble* buddy);

    /// One turn less. Answers the bubble that the plaster reaches for, if its time has come and there is one.
    MBubble* countDown();
    void setNum(int turns);
    bool getDead() const { return _dead; }
    void setDead(bool dead) { _dead = dead; }

    // For callers outside this repository.
    int getNum() const { return _turnsLeft; }

private:
    static constexpr int kLifetime = 5;

    void changeNum();

    int _turnsLeft = kLifetime;
    bool _dead = false;
};
