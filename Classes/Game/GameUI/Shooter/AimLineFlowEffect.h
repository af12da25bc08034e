#pragma once

#include "engine/render/Texture.h"
#include "engine/scene/Node.h"

#include <span>

/// One glowing band along one segment of an aim path. It narrows toward its far end, and its picture scrolls.
class AimLineFlowEffect : public engine::Node {
public:
    enum class Direction { Base = 0, Top = 1 };
    enum class AimLineNum { First = 0, Second = 1 };

    static AimLineFlowEffect* createWithDirection(Direction direction, AimLineNum segment);
    using engine::Node::init;
    bool init(Direction direction, AimLineNum segment);

    /// How much of the picture passes in a drawn frame.
    void setScrollStep(float step) { _scrollStep = step; }
    /// `share` is the first segment's part of the whole line's length.
    void setLinePosition(std::span<const engine::Vec2> points, int colour, float share);
    /// Lets the band grow along the path's first segment.
    void playLineGrowAnim(std::span<const engine::Vec2> points, int colour, float share, float duration);

    void update(float dt) override;
    void draw(engine::Renderer& renderer, const engine::Mat4& transform, uint32_t flags) override;

private:
    void useColour(int colour);
    /// The left and right corner of the band where it has that half-width at one of its ends.
    std::array<engine::Vec2, 2> cornersAt(const engine::Vec2& end, float halfWidth) const;

    Direction _direction = Direction::Base;
    AimLineNum _segment = AimLineNum::First;
    engine::RefPtr<engine::Texture> _texture;
    int _colour = -1;
    engine::Vec2 _from;
    engine::Vec2 _to;
    float _share = 1;
    float _scroll = 0;
    float _scrollStep = 0.01f;
    engine::Vec2 _growGoal;
    float _growRate = 0;
    float _growth = 0;
};
