#pragma once

#include "engine/scene/Layer.h"

class MBubble;

/// Stands for a bubble in the physics drop layer and carries it along. The bubble stays where the board put it.
class Box2dBubble : public engine::Layer {
public:
    static constexpr float kSize = 60;

    static Box2dBubble* create(MBubble* bubble);
    using engine::Layer::init;
    bool init(MBubble* bubble);

    using engine::Layer::setPosition;
    void setPosition(float x, float y) override;
    void setRotation(float degrees) override;
    void setAnchorPoint(const engine::Vec2& anchor) override;
    /// Removes the bubble too.
    void removeFromParent() override;
    /// Removes only the bubble, from that point.
    void removeBubble(const engine::Vec2& point);

    /// Of the bubble; -1 once it is gone.
    int getID() const;

    bool isDie() const { return _dead; }
    void setDie() { _dead = true; }
    /// Falling bubbles take no touches, so none is ever tapped.
    bool getIsClick() const { return false; }
    virtual bool isSpdr() const { return false; }

    // For callers outside this repository.
    /// Of the bubble; 0 once it is gone.
    float getExplodeEffectTime() const;
    bool IsTouch(const engine::Touch* touch, const engine::Size& extra) const;

private:
    engine::WeakPtr<MBubble> _bubble;
    bool _dead = false;
};

/// A falling spider.
class Box2dSpdrBubble : public Box2dBubble {
public:
    bool isSpdr() const override { return true; }

    // For callers outside this repository.
    int getScoreForNum(int number) const { return number >= 0 && number <= 10 ? 50 * (number + 1) : 0; }
};
