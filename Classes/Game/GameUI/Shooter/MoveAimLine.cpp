/*
 * Draws an aim path as a chain of moving dots. Each updateAimLine() walks the whole path anew,
 * places a dot at every spacing, adds sprites when the pool runs short and hides those left over.
 * The phase carried between calls makes the chain flow.
 */
#include "Classes/Game/GameUI/Shooter/MoveAimLine.h"

#include "Classes/Game/Bubble/BubbleId.h"
#include "engine/base/Strings.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

constexpr float kSpacing = 30;
/// Points a second.
constexpr float kFlowSpeed = 60;

} // namespace

MoveAimLine* MoveAimLine::create(const std::string& frameName, int dots) {
    return engine::create<MoveAimLine>(frameName, dots);
}

bool MoveAimLine::init(const std::string& frameName, int dots) {
    _frameName = frameName;
    for (int dot = 0; dot < dots; ++dot)
        addSpriteCache();
    return true;
}

std::string MoveAimLine::frameNameFor(int bubbleId) {
    return format("_aim_line0%d.png", std::min(bubbleId, BubbleId::kColorCount));
}

void MoveAimLine::addSpriteCache() {
    Sprite* dot = Sprite::createWithSpriteFrameName(_frameName);
    dot->setVisible(false);
    addChild(dot);
    _dots.push_back(dot);
}

void MoveAimLine::changeLinePointName(const std::string& frameName) {
    if (frameName == _frameName)
        return;
    _frameName = frameName;
    for (Sprite* dot : _dots)
        dot->setSpriteFrame(frameName);
}

void MoveAimLine::updateAimLine(std::span<const Vec2> points, float dt) {
    setVisible(!points.empty());
    if (points.empty())
        return;
    // The pattern repeats after one spacing, so the phase can wrap there without a visible jump,
    // here every 0.5 s.
    _phase = std::fmod(_phase + kFlowSpeed * dt, kSpacing);

    size_t used = 0;
    // How far along the segment the next dot lies; what is left over carries across the corner.
    float along = _phase;
    // With a phase of 10 and a first segment of 100, dots fall at 10, 40, 70 and 100. That leaves
    // along at 130, so the next segment has its first dot at 30.
    for (size_t i = 1; i < points.size(); ++i) {
        const Vec2 segment = points[i] - points[i - 1];
        const float length = segment.length();
        for (; along <= length; along += kSpacing)
            placeDot(used++, points[i - 1] + segment.normalized() * along);
        along -= length;
    }
    for (; used < _dots.size(); ++used)
        _dots[used]->setVisible(false);
}

void MoveAimLine::placeDot(size_t index, const Vec2& position) {
    if (index == _dots.size())
        addSpriteCache();
    _dots[index]->setPosition(position);
    _dots[index]->setVisible(true);
}
