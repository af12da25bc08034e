/*
 * Draws an aim path as bands, two to a segment, with one particle glow at the first corner and
 * another at the end. init() builds all parts hidden, and setLinePosition() shows those the path
 * has segments for. playLineGrowAnim() places everything the same way before it lets the bands
 * grow.
 */
#include "Classes/Game/GameUI/Shooter/MoveSuperLine.h"

#include "Classes/Game/Bubble/BubbleId.h"
#include "Classes/Game/GameUI/Shooter/AimLineFlowEffect.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/action/Actions.h"
#include "engine/base/Strings.h"
#include "engine/draw/ParticleSystemQuad.h"
#include "engine/render/TextureCache.h"

using namespace engine;

namespace {

constexpr size_t kBandsPerSegment = 2;
constexpr float kTopScrollStep = 0.03f;
/// The index of the level that introduces the line.
constexpr int kIntroLevel = 7;

// Segments of 300 and 100 give 0.75, and a path without a corner gives 1. A first segment of no
// length gives 0, which also avoids dividing zero by zero.
float firstSegmentShare(std::span<const Vec2> points) {
    if (points.size() < 3)
        return 1;
    const float first = points[0].distance(points[1]);
    return first > 0 ? first / (first + points[1].distance(points[2])) : 0;
}

} // namespace

bool MoveSuperLine::init() {
    using Band = AimLineFlowEffect;
    for (size_t i = 0; i < _bands.size(); ++i) {
        const auto direction = static_cast<Band::Direction>(i % kBandsPerSegment);
        _bands[i] = Band::createWithDirection(direction, static_cast<Band::AimLineNum>(i / kBandsPerSegment));
        if (direction == Band::Direction::Top)
            _bands[i]->setScrollStep(kTopScrollStep);
        _bands[i]->setVisible(false);
        addChild(_bands[i]);
    }
    _cornerGlow = addGlow("downline.plist");
    _endGlow = addGlow("upline.plist");
    return true;
}

// The holder exists even if the particle system could not be made, so only uses of the sparks need
// a null check.
MoveSuperLine::Glow MoveSuperLine::addGlow(const char* file) {
    const Glow glow{Node::create(), ParticleSystemQuad::create(file)};
    if (glow.sparks) {
        glow.sparks->setPosition(0, 0);
        glow.holder->addChild(glow.sparks);
    }
    glow.holder->setVisible(false);
    addChild(glow.holder);
    return glow;
}

void MoveSuperLine::setLinePosition(std::span<const Vec2> points, int colour) {
    for (size_t i = 0; i < _bands.size(); ++i) {
        // The quotient is the band's segment. Two points make one segment, so 0 + 1 < 2 shows the
        // first pair and 1 + 1 < 2 hides the next.
        _bands[i]->setVisible(i / kBandsPerSegment + 1 < points.size());
        _bands[i]->setLinePosition(points, colour, firstSegmentShare(points));
    }
    placeGlows(points, colour);
}

void MoveSuperLine::placeGlows(std::span<const Vec2> points, int colour) {
    _cornerGlow.holder->setVisible(points.size() > 2);
    _endGlow.holder->setVisible(points.size() > 1);
    if (points.size() < 2)
        return;

    // The end glow goes no further than the third point: five points put it at index 2, two points
    // at index 1. The return above keeps these indices in range.
    const size_t end = std::min<size_t>(points.size() - 1, 2);
    _cornerGlow.holder->setPosition(points[1]);
    _endGlow.holder->setPosition(points[end]);
    _endGlow.holder->setRotation(CoreFunc::getAngleForPiont(points[end - 1], points[end]));
    Texture* spark =
        TextureCache::getInstance()->addImage(format("upline_%d.png", std::min(colour, BubbleId::kColorCount)));
    for (const Glow& glow : {_cornerGlow, _endGlow}) {
        if (glow.sparks && spark)
            glow.sparks->setTexture(spark);
    }
}

void MoveSuperLine::playLineGrowAnim(std::span<const Vec2> points, int colour, float duration) {
    setLinePosition(points, colour);
    for (AimLineFlowEffect* band : _bands)
        band->playLineGrowAnim(points, colour, firstSegmentShare(points), duration);
    // On this level the end glow waits until the bands have grown. The visibility just set by
    // setLinePosition() is checked, so a path too short for the glow does not get one later.
    if (_endGlow.holder->isVisible() && GameModelController::getInstance()->getGameLevel() == kIntroLevel) {
        _endGlow.holder->setVisible(false);
        _endGlow.holder->runAction(act::sequence({act::delay(duration), act::show()}));
    }
}
