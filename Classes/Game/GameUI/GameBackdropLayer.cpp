/*
 * Places two scenery layers at different depths and slides them to rest together. `setHeight` puts
 * the front 1.3 times as far from zero as the back, and `startAnim` brings both to zero in the
 * same time, so the front moves faster. Calls that come before the nodes are loaded move nothing.
 */
#include "Classes/Game/GameUI/GameBackdropLayer.h"

#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Scene/MNorGameScene.h"
#include "engine/action/Actions.h"
#include "engine/base/Strings.h"

using namespace engine;

namespace {

constexpr float kFrontDepth = 1.3f;
constexpr int kFrontSlideTag = 11;
constexpr int kBackSlideTag = 22;

} // namespace

GameBackdropLayer::GameBackdropLayer() {
    bindMember("nodeBack1", _back);
    bindMember("nodeBack2", _front);
}

GameBackdropLayer* GameBackdropLayer::Layer(int number) {
    return screen::readOrBare<GameBackdropLayer>(
        SceneFile(format("GameBackdropLayer%d", number)).with<GameBackdropLayer>("GameBackdropLayer"));
}

void GameBackdropLayer::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    if (Node* sky = getSbxVarByName("bgScale"))
        sky->setScaleY(2);
}

void GameBackdropLayer::setHeight(float height) {
    if (!_back || !_front || !stage::scene())
        return;
    // Any lower, and the back layer would bare the top of the screen.
    const float lowest = stage::scene()->getAfterSmartScaleContentSize().height - _back->getBoundingBox().size.height;
    // With a screen height of 1000 and a back layer of 1400, the lowest position is -400: a height
    // of -600 puts the back at -400 and the front at -520.
    _back->setPositionY(std::max(height, lowest));
    _front->setPositionY(_back->getPositionY() * kFrontDepth);
}

void GameBackdropLayer::startAnim(float seconds) {
    if (!_back || !_front)
        return;
    const Vec2 rest(_front->getPositionX(), 0);
    // The tag and the `Speed` wrapper let `setSpeed` find this slide and change its pace midway.
    _front->runAction(act::tagged(kFrontSlideTag, act::speed(act::moveTo(seconds, rest), _speed)));
    _back->runAction(act::tagged(kBackSlideTag, act::speed(act::moveTo(seconds, rest), _speed)));
}

void GameBackdropLayer::setSpeed(float speed) {
    // Stored even when nothing is sliding, so the next `startAnim` begins at this speed.
    _speed = speed;
    if (!_back || !_front)
        return;
    for (Action* slide : {_front->getActionByTag(kFrontSlideTag), _back->getActionByTag(kBackSlideTag)}) {
        // A slide that has ended is no longer found by its tag; the cast then yields null and the
        // layer is skipped.
        if (auto* running = dynamic_cast<Speed*>(slide))
            running->setSpeed(speed);
    }
}

void GameBackdropLayer::moveAnim() {
    runAction(act::moveBy(1.5f, {0, -screen::windowSize().height}));
}
