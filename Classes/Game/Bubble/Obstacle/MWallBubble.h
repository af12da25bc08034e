#pragma once

#include "Classes/Game/Bubble/MBubble.h"

/// One cell of a straight run that shots bounce off. It joins no group; its id says which way the run goes.
class MWallBubble : public MBubble {
public:
    static MWallBubble* create(int id);
    using MBubble::init;
    bool init(int id);

    void playCollisionAnim();
    /// Whether the wall bends the shot being aimed, and so squashes when that passes.
    bool isWaitAnim() const { return _waitsForSquash; }
    void setIsWaitAnim(bool waits) { _waitsForSquash = waits; }

    // For callers outside this repository.
    /// Bends a shot within the bounds of the level being played; see `reflectOffWall`.
    bool changeLineForType(int side, const engine::Vec2& start, engine::Vec2& end, float& slope);
    /// False for the cell of a wall bubble that continues this one's run.
    bool isCollisionValid(const engine::Vec2& cell);

private:
    bool _waitsForSquash = false;
};
