#pragma once

#include "engine/draw/Sprite.h"

#include <vector>

namespace engine {

/// Shows a percentage of a sprite, as a clockwise sweep from the top or as a bar. It is tinted and faded by its own
/// colour and opacity and by the sprite's.
class ProgressTimer : public Node {
public:
    enum class Type { Radial = 0, Bar = 1 };

    static ProgressTimer* create() { return engine::create<ProgressTimer>(); }
    static ProgressTimer* create(Sprite* sprite) { return engine::create<ProgressTimer>(sprite); }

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
    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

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
    /// The one that the vertices were built for.
    RefPtr<Texture> _texture;
    std::vector<Vertex> _vertices;
};

} // namespace engine
