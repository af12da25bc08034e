/*
 * Records where the node has been as a list of points, oldest first, whose lives run out over the
 * fade time, and turns the list into a strip of quads. Nothing is recorded until setPosition ends
 * the idle state. Each update then ages the points, adds the current position and rebuilds the
 * strip, and draw just submits the strip built last.
 */
#include "engine/draw/MotionStreak.h"

#include "engine/render/Renderer.h"
#include "engine/render/TextureCache.h"

namespace engine {

bool MotionStreak::init(float fadeSeconds, float minSegment, float stroke, Color3B color, Texture* texture) {
    constexpr float kPointsPerSecond = 60;
    constexpr float kLongestFade = 600;
    // Written as a negated range so that NaN, which fails both comparisons, is refused too.
    if (!(fadeSeconds > 0 && fadeSeconds <= kLongestFade) || !texture)
        return false;
    _fadeSpeed = 1 / fadeSeconds;
    _minSegment = minSegment < 0 ? stroke / 5 : minSegment;
    _stroke = stroke;
    // Sixty points for each second of fading and two more: a fade of half a second allows 32.
    _maxPoints = size_t(fadeSeconds * kPointsPerSecond) + 2;
    setColor(color);
    setTexture(texture);
    scheduleUpdate();
    return Node::init();
}

bool MotionStreak::init(float fadeSeconds, float minSegment, float stroke, Color3B color,
                        const std::string& textureFile) {
    return init(fadeSeconds, minSegment, stroke, color, TextureCache::getInstance()->addImage(textureFile));
}

void MotionStreak::setPosition(float x, float y) {
    Node::setPosition(x, y);
    _idle = false;
}

// The ribbon goes as well, or draw would show the old one until the next update.
void MotionStreak::reset() {
    _points.clear();
    _ribbon.clear();
}

void MotionStreak::update(float dt) {
    if (_idle)
        return;
    agePoints(dt);
    appendHead();
    rebuildRibbon();
}

void MotionStreak::agePoints(float dt) {
    for (Point& point : _points)
        point.life -= dt * _fadeSpeed;
    std::erase_if(_points, [](const Point& point) { return point.life <= 0; });
}

// Adds nothing when the list is full or one of the last two points is nearer than the minimum
// segment. So with a minimum above 0 a resting node gets no new points, and its streak fades away.
void MotionStreak::appendHead() {
    const auto lastTwo = std::span(_points).last(std::min<size_t>(2, _points.size()));
    const auto isNear = [this](const Point& point) { return point.position.distance(getPosition()) < _minSegment; };
    if (_points.size() < _maxPoints && std::ranges::none_of(lastTwo, isNear))
        _points.push_back({getPosition()});
}

void MotionStreak::rebuildRibbon() {
    _ribbon.clear();
    if (_points.size() < 2)
        return;
    const size_t last = _points.size() - 1;
    // Gives the vertex half a stroke to one side of point i, at a right angle to the line between
    // its neighbours. An end point stands in for its own absent neighbour. Quads that meet at a
    // point compute the same two vertices there, which leaves no gap at bends. The last coordinate
    // runs from 0 at the oldest point to 1 at the newest; the early return above keeps its divisor
    // at 1 or more.
    const auto edge = [&](size_t i, float side) {
        const Vec2 along = _points[std::min(i + 1, last)].position - _points[i > 0 ? i - 1 : 0].position;
        const Vec2 place = _points[i].position + Vec2(-along.y, along.x).normalized() * (side * _stroke / 2);
        const uint8_t opacity = toByte(_points[i].life * getDisplayedOpacity());
        const Color4B color = vertexColor(getDisplayedColor(), opacity, _blendFunc.src == blend::kOne);
        return Vertex{place.x, place.y, 0, color, (1 - side) / 2, float(i) / float(last)};
    };
    for (size_t i = 0; i < last; ++i)
        _ribbon.push_back({edge(i, 1), edge(i, -1), edge(i + 1, 1), edge(i + 1, -1)});
}

void MotionStreak::draw(Renderer& renderer, const Mat4& transform, uint32_t) {
    // The points lie in the parent's space.
    renderer.addQuads({_texture, getProgramState(), _blendFunc, getGlobalZOrder()}, _ribbon,
                      transform * getNodeToParentTransform().inverse());
}

} // namespace engine
