#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// Swallows a shot before it can match, three times, and then bursts.
class MBogBubble : public MBubble {
public:
    static MBogBubble* create() { return engine::create<MBogBubble>(); }
    bool init() override;

    /// How long any swallower takes over a shot.
    static constexpr float kSwallowTime = 0.5f;

    using MBubble::onStriked;
    float onStriked(MBubble* shot) override;

    bool isSwallow(int shotId) const;
    /// Has swallowed a shot that landed there.
    void playAnim(engine::Vec2 shotPosition, int shotId);

    // For callers outside this repository.
    /// Loses a life without a shot to swallow.
    void playDeadAnim();
    int getLife() const { return _life; }
    void setLife(int life) { _life = life; }

private:
    static constexpr int kAppetite = 3;

    void changeState();

    int _life = kAppetite;
};
