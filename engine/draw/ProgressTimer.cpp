/*
 * Cuts the visible share of a sprite's picture into triangles and draws them with the sprite's
 * texture and blending. Changing the sprite, type, percentage, midpoint or change rate rebuilds
 * the vertices at once, in fractions of the picture that addTriangle turns into positions and
 * texture coordinates. Drawing only colours and submits them, so a frame or flip changed on the
 * sprite itself shows after the next rebuild.
 */
#include "engine/draw/ProgressTimer.h"

#include "engine/render/Renderer.h"

#include <numbers>

namespace engine {
namespace {

constexpr float kFullTurn = 2 * std::numbers::pi_v<float>;

/// Also turns what is no number into the lower end.
float clampTo(float value, float highest) {
    return value > 0 ? std::min(value, highest) : 0;
}

/// Both ends of a bar within 0..1: it grows about the midpoint, and is pushed back in where it would stick out.
std::pair<float, float> barEnds(float midpoint, float changeRate, float share) {
    // With midpoint 0.5, rate 1 and share 0.25 the bar is 0.25 long and runs from 0.375 to 0.625;
    // with midpoint 0 it is pushed to 0..0.25. Rate 0 gives the full length for each share.
    const float length = clampTo(1 - changeRate + changeRate * share, 1);
    const float begin = clampTo(midpoint - length / 2, 1 - length);
    return {begin, begin + length};
}

/// Where a ray from a point of the unit square leaves it; the angle is clockwise from the top.
Vec2 borderPoint(Vec2 from, float angle) {
    const Vec2 direction(std::sin(angle), std::cos(angle));
    const auto distance = [](float start, float step) {
        constexpr float kParallel = 1e-6f;
        constexpr float kBeyondSquare = 2;
        // No border of the unit square is further than about 1.41 from a point in it, so 2 loses
        // to the other axis in the minimum below.
        return std::abs(step) < kParallel ? kBeyondSquare : ((step > 0 ? 1 : 0) - start) / step;
    };
    // The nearer border is the one that the ray meets first.
    return from + direction * std::min(distance(from.x, direction.x), distance(from.y, direction.y));
}

} // namespace

bool ProgressTimer::init(Sprite* sprite) {
    setAnchorPoint({0.5f, 0.5f});
    setSprite(sprite);
    return Node::init();
}

void ProgressTimer::setSprite(Sprite* sprite) {
    _sprite = sprite;
    // Without a sprite the timer keeps its last size, and rebuild leaves it no vertices.
    if (sprite)
        setContentSize(sprite->getContentSize());
    rebuild();
}

void ProgressTimer::setSpriteFrame(SpriteFrame* frame) {
    if (_sprite)
        _sprite->setSpriteFrame(frame);
}

void ProgressTimer::resetBySpriteFrame() {
    setProgramState(nullptr);
    rebuild();
}

void ProgressTimer::setType(Type type) {
    _type = type;
    rebuild();
}

void ProgressTimer::setPercentage(float percentage) {
    _percentage = clampTo(percentage, 100);
    rebuild();
}

void ProgressTimer::setMidpoint(Vec2 midpoint) {
    _midpoint = {clampTo(midpoint.x, 1), clampTo(midpoint.y, 1)};
    rebuild();
}

void ProgressTimer::setBarChangeRate(Vec2 rate) {
    _barChangeRate = rate;
    rebuild();
}

void ProgressTimer::setCascadeOpacityEnabled(bool enabled) {
    if (_sprite)
        _sprite->setCascadeOpacityEnabled(enabled);
    Node::setCascadeOpacityEnabled(enabled);
}

void ProgressTimer::updateDisplayedOpacity(uint8_t parentOpacity) {
    // The sprite is held but not added as a child here, so the opacity is passed on by hand.
    if (_sprite)
        _sprite->updateDisplayedOpacity(parentOpacity);
    Node::updateDisplayedOpacity(parentOpacity);
}

void ProgressTimer::rebuild() {
    _vertices.clear();
    _texture = _sprite ? _sprite->getTexture() : nullptr;
    if (!_texture)
        return;
    if (_type == Type::Bar)
        buildBar();
    else
        buildSweep();
}

void ProgressTimer::buildBar() {
    const auto [left, right] = barEnds(_midpoint.x, _barChangeRate.x, _percentage / 100);
    const auto [bottom, top] = barEnds(_midpoint.y, _barChangeRate.y, _percentage / 100);
    // The two triangles share the diagonal from bottom left to top right.
    addTriangle({left, top}, {left, bottom}, {right, top});
    addTriangle({right, bottom}, {right, top}, {left, bottom});
}

// Fans out triangles around the midpoint: one for each corner that the sweep has passed, then one
// to where it ends on the border. From the centre the corners lie at 45, 135, 225 and 315 degrees,
// so 50 percent passes two of them and ends at (0.5, 0).
void ProgressTimer::buildSweep() {
    const float sweep = kFullTurn * _percentage / 100;
    Vec2 previous(_midpoint.x, 1);
    for (const Vec2 corner : {Vec2(1, 1), Vec2(1, 0), Vec2(0, 0), Vec2(0, 1)}) {
        // The angle from the top, 0 to half a turn on either side; for the left corners it is
        // taken from the full turn below to make it clockwise.
        const float turn = std::atan2(std::abs(corner.x - _midpoint.x), corner.y - _midpoint.y);
        if ((corner.x == 1 ? turn : kFullTurn - turn) > sweep)
            break;
        addTriangle(_midpoint, previous, corner);
        previous = corner;
    }
    addTriangle(_midpoint, previous, borderPoint(_midpoint, sweep));
}

// Needs a sprite, which rebuild has checked before it calls the builders.
void ProgressTimer::addTriangle(Vec2 a, Vec2 b, Vec2 c) {
    const Rect box = _sprite->getPictureBox();
    const TexCorners corners = _sprite->getTexCorners();
    for (const Vec2 fraction : {a, b, c}) {
        const Vec2 coords = corners.at(fraction.x, fraction.y);
        _vertices.push_back({.x = box.origin.x + box.size.width * fraction.x,
                             .y = box.origin.y + box.size.height * fraction.y,
                             .u = coords.x,
                             .v = coords.y});
    }
}

void ProgressTimer::draw(Renderer& renderer, const Mat4& transform, uint32_t) {
    if (_vertices.empty())
        return;
    const auto times = [](int a, int b) { return uint8_t(a * b / 255); };
    const Color3B own = getDisplayedColor();
    const Color3B inner = _sprite->getColor();
    const Color4B color =
        vertexColor({times(own.r, inner.r), times(own.g, inner.g), times(own.b, inner.b)},
                    times(getDisplayedOpacity(), _sprite->getOpacity()), _sprite->isOpacityModifyRGB());
    // Coloured at each draw, since colour and opacity may change without a rebuild.
    for (Vertex& vertex : _vertices)
        vertex.color = color;
    renderer.addTriangles({_texture, getProgramState(), _sprite->getBlendFunc(), getGlobalZOrder()}, _vertices,
                          transform);
}

} // namespace engine
