#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/Model/MMapData.h"
#include "engine/action/Actions.h"
#include "engine/action/Easing.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

constexpr float kLowestBubbleScreenY = 530;
/// At the start the ceiling is no lower than this share of the scene's height.
constexpr float kStartingCeilingShare = 0.94f;
constexpr float kScrollPointsPerSecond = 300;
constexpr float kLauncherClearance = 30;

float secondsToTurnBy(float degrees) {
    const float swing = std::sin(std::abs(degrees * 3.14f / 180));
    return swing < 0.7f ? swing + 0.1f : swing;
}

} // namespace

Vec2 MBubbleMng::getBubbleLayerPosition() const {
    return _battleLayer ? _battleLayer->getPosition() : Vec2{};
}

float MBubbleMng::getButtomLine() const {
    return Random::effects().range(300, 400);
}

float MBubbleMng::getTopYofBubbleLayer() const {
    return kLowestBubbleScreenY - MMap::Grid2Location({0, getLowestRow()}).y;
}

/// A wheel never scrolls, so on a short display it hangs lower, with room above it to turn below the top bar.
float MBubbleMng::startingCeiling() const {
    const float ceiling = std::max(getTopYofBubbleLayer(), kStartingCeilingShare * stage::size().height);
    if (!MMapData::getInstance()->getIsRotateLevel())
        return ceiling;
    const float topRow = 2 * _rotationPoint.y - getLowestRow();
    return std::min(ceiling, stage::playTop() - 3 * MMap::GAME_BUBBLE_RADIUS - MMap::Grid2Location({0, topRow}).y);
}

void MBubbleMng::placeBattleLayer() {
    // A retry may come while the board of the last attempt still scrolls.
    _battleLayer->stopAllActions();
    _battleLayer->setPosition(0, startingCeiling());
    _moveFinished = true;
    _scrollWanted = false;
    _restingOffset = getCurrentOffset();
    _restingAngle = getRotationLayerAngle();
}

float MBubbleMng::scrollTargetFrom(float scroll) const {
    if (MMapData::getInstance()->getIsRotateLevel())
        return scroll;
    // The ceiling is never brought down into the part of the screen that is played in.
    return std::max(getTopYofBubbleLayer(), std::min(scroll, stage::playTop()));
}

float MBubbleMng::moveToRightPlace() {
    _scrollWanted = !_moveFinished;
    if (!_moveFinished || !stage::scene() || !_battleLayer)
        return 0;
    const float from = getCurrentOffset();
    const float target = scrollTargetFrom(from);
    if (target == from)
        return 0;

    const float seconds = std::abs(target - from) / kScrollPointsPerSecond;
    const auto scroll = [=](Node* layer, float progress) { layer->setPositionY(std::lerp(from, target, progress)); };
    _moveFinished = false;
    _battleLayer->runAction(
        act::sequence({act::tween(seconds, scroll), act::call([this] { moveToRightPlaceDone(); })}));
    return seconds;
}

void MBubbleMng::moveToRightPlaceDone() {
    _moveFinished = true;
    if (_scrollWanted)
        moveToRightPlace();
}

float MBubbleMng::getRotationLayerAngle() const {
    return _rotationLayer ? _rotationLayer->getRotation() : 0;
}

void MBubbleMng::setRotationLayerAngle(float degrees) {
    if (!_rotationLayer)
        return;
    _restingAngle += degrees;
    const auto turn = [this, from = getRotationLayerAngle(), to = _restingAngle](Node*, float progress) {
        showAngle(std::lerp(from, to, eased(Easing::SineOut, progress)));
    };
    const float seconds = secondsToTurnBy(degrees);
    _moveFinished = false;
    _rotationLayer->stopAllActions();
    _rotationLayer->runAction(act::tween(seconds, turn));
    GameCenterController::getInstance()->after(seconds, [this, to = _restingAngle] {
        if (to == _restingAngle)
            endTurning();
    });
}

/// What the board carries off the screen at last may win the level, so this does not wait for the frames.
void MBubbleMng::endTurning() {
    _rotationLayer->stopAllActions();
    showAngle(_restingAngle);
    _moveFinished = true;
    checkBubbleIsOutRange();
}

void MBubbleMng::showAngle(float degrees) {
    _rotationLayer->setRotation(degrees);
    for (auto [index, bubble] : _board) {
        if (!BubbleId::isAnyOf(bubble->getID(), BubbleId::Flash, BubbleId::RotateBuddy))
            bubble->setRotation(-degrees);
    }
}

bool MBubbleMng::isScreenIn(MBubble* bubble) const {
    constexpr float radius = MMap::GAME_BUBBLE_RADIUS;
    const Vec2 point = MMap::ScreenLocationRotation(bubble->getRestingPosition(), MMap::Grid2Location(_rotationPoint),
                                                    getRotationLayerAngle()) +
                       Vec2(0, _restingOffset);
    return point.y < stage::playTop() && point.y > radius + GameCenterController::Origin.y + kLauncherClearance &&
           point.x >= radius && point.x < stage::size().width - radius;
}

void MBubbleMng::checkBubbleIsOutRange() {
    const int countBefore = _bubbleCount;
    for (auto [index, bubble] : _board) {
        if (!bubble->isValid() || isScreenIn(bubble))
            continue;
        bubble->explode(0);
        // Kinds that outlive a burst in their cell would be found here again in every frame.
        if (bubble->isOnGrid())
            deleteBubbleWithLayer(bubble->gridLocation());
    }
    if (_bubbleCount != countBefore)
        validateDelay();
}
