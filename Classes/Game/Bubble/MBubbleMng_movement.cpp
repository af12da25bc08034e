#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Controller/MMapData.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/action/Actions.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

constexpr float kLowestBubbleScreenY = 530;
/// At the start the ceiling is no lower than this share of the scene's height.
constexpr float kStartingCeilingShare = 0.94f;
constexpr float kScrollPointsPerSecond = 300;
constexpr float kLauncherClearance = 30;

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

void MBubbleMng::placeBattleLayer() {
    // A retry may come while the board of the last attempt still scrolls.
    _battleLayer->stopAllActions();
    _battleLayer->setPosition(0, std::max(getTopYofBubbleLayer(), kStartingCeilingShare * stage::size().height));
    _moveFinished = true;
}

float MBubbleMng::moveToRightPlace() {
    if (MMapData::getInstance()->getIsRotateLevel() || !_moveFinished || !stage::scene() || !_battleLayer)
        return 0;
    const float y = getCurrentOffset();
    float target = getTopYofBubbleLayer();
    if (target < y) {
        if (y <= stage::playTop())
            return 0;
        target = std::max(target, stage::playTop());
    }

    const float seconds = std::abs(target - y) / kScrollPointsPerSecond;
    _moveFinished = false;
    _battleLayer->runAction(
        act::sequence({act::moveTo(seconds, {0, target}), act::call([this] { moveToRightPlaceDone(); })}));
    return seconds;
}

float MBubbleMng::getRotationLayerAngle() const {
    return _rotationLayer ? _rotationLayer->getRotation() : 0;
}

void MBubbleMng::setRotationLayerAngle(float degrees) {
    if (!_rotationLayer)
        return;
    const float swing = std::sin(std::abs(degrees * 3.14f / 180));
    const float seconds = std::max(swing < 0.7f ? swing + 0.1f : swing, 0.0f);
    const auto turnBy = [=](float angle) { return act::easeSineOut(act::rotateBy(seconds, angle)); };

    _moveFinished = false;
    _rotationLayer->runAction(act::sequence({turnBy(degrees), act::call([this] { _moveFinished = true; })}));
    for (auto [index, bubble] : _board) {
        if (!BubbleId::isAnyOf(bubble->getID(), BubbleId::Flash, BubbleId::RotateBuddy))
            bubble->runAction(turnBy(-degrees));
    }
}

bool MBubbleMng::isScreenIn(MBubble* bubble) const {
    const MGameLayer* gameLayer = stage::gameLayer();
    if (!gameLayer || !gameLayer->getBubbleLayer())
        return true;
    constexpr float radius = MMap::GAME_BUBBLE_RADIUS;
    // The cell counts, not the place to which a shove has the bubble swinging just now.
    const Vec2 location = bubble->isOnGrid() ? MMap::Grid2Location(bubble->gridLocation()) : bubble->getPosition();
    const Vec2 point = CoreFunc::ConvertToSmartScaleSpace(gameLayer->getBubbleLayer()->convertToWorldSpace(location));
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
