#pragma once

#include "engine/base/Geometry.h"

class Box2dBubble;

/// Hears of every bubble that has finished its fall through the physics drop layer.
class Box2dEffectsListener {
public:
    virtual void box2dBubbleDieCallback(const engine::Vec2& position, int score, int stillFalling,
                                        Box2dBubble* bubble) = 0;

protected:
    ~Box2dEffectsListener() = default;
};
