#pragma once

#include "engine/draw/Sprite.h"

#include <vector>

namespace engine {

/// Shows a percentage of a sprite, as a clockwise sweep from the top or as a bar. Colour and opacity are the sprite's.
class ProgressTimer : public Node {
public:
    enum class Type { Radial = 0, Bar = 1 };

    bool init() override { return init(nullptr); }
    bool init(Sprite* sprite);

    /// The timer takes the sprite's size.
    void setSprite(Sprite* sprite);
    Sprite* getSprite() const { return _sprite; }
    /// Hands the frame to the sprite; the vertices stay until the next rebuild.
    virtual void setSpriteFrame(SpriteFrame* frame);
    /// Rebuilds the vertices after the sprite's frame or texture changed.
    void resetBySpriteFrame();

    void setType(Type type);
    Type getType() const { return _type; }
    /// Clamped to 0-100.
    void setPercentage(float percentage);
    float getPercentage() const { return _percentage; }
    /// The centre of the sweep, or the point from which the bar grows, in fractions of the picture.
    void setMidpoint(Vec2 midpoint);
    Vec2 getMidpoint() const { return _midpoint; }
    /// Along which axes the bar grows: (1, 0) in width, (0, 1) in height.
    void setBarChangeRate(Vec2 rate);
    Vec2 getBarChangeRate() const { return _barChangeRate; }

    void setCascadeOpacityEnabled(bool enabled) override;
    void updateDisplayedOpacity(uint8_t parentOpacity) override;
    void setOpacity(uint8_t opacity) override;
    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

protected:
    void updateColor() override;

private:
    void rebuild();
    void buildBar();
    void buildSweep();
    void addTriangle(Vec2 a, Vec2 b, Vec2 c);

    RefPtr<Sprite> _sprite;
    Type _type = Type::Radial;
    float _percentage = 0;
    Vec2 _midpoint{0.5f, 0.5f};
    Vec2 _barChangeRate{1, 1};
    std::vector<Vertex> _vertices;
};

} // namespace engine
