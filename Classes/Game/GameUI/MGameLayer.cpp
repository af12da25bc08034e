/*
 * Builds the stack of layers that the board is drawn in and runs the bonus throws after a win. The
 * battle layer carries a rotation layer with six sublayers and the effect host, while the drop
 * layer sits beside it on the screen itself. The bonus goes from popBubbles through startBonus to
 * throwBonusBubble, which share the count, the start point and one timer key. Falling bubbles
 * report back here for their points and for the end of a won game.
 */
#include "Classes/Game/GameUI/MGameLayer.h"

#include "Classes/Game/Box2dEffects/Box2dBubble.h"
#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Tool/Sound.h"
#include "engine/action/Actions.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

constexpr int kRotationLayerZ = 1;
constexpr int kRotationLayerTag = 1;
// The six sublayers count up from here: bubbles at -4, items -3, snow -2, spiders -1, smog 0, bomb
// effects 1.
constexpr int kLowestSubLayerZ = -4;
constexpr int kEffectHostZ = 1000;
// The delay and the throws that follow it run under this one key, so a single unschedule stops the
// bonus at either stage.
constexpr const char* kBonusTimer = "bonus";

} // namespace

MGameLayer::MGameLayer() {
    bindMember("lyBattle", _battleLayer);
}

MGameLayer* MGameLayer::Layer() {
    return screen::readOrBare<MGameLayer>(SceneFile("GameLayer"));
}

// A bare screen has no battle layer from the file, so one is made first: buildBoardLayers and
// resetGameLayer use it unchecked.
void MGameLayer::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    if (!_battleLayer) {
        _battleLayer = engine::Layer::create();
        addChild(_battleLayer);
    }
    buildBoardLayers();
    _dropLayer = engine::Layer::create();
    addChild(_dropLayer);
    setTouchEnabled(true);
}

void MGameLayer::resetGameLayer() {
    // A bonus still running would go on throwing bubbles into the next attempt.
    unschedule(kBonusTimer);
    // This takes the old rotation layer with its sublayers away, and buildBoardLayers then points
    // the members at new ones. The drop layer is not a child of the battle layer and keeps its
    // content.
    _battleLayer->removeAllChildren();
    _battleLayer->stopAllActions();
    _battleLayer->setPosition(0, 0);
    buildBoardLayers();
}

void MGameLayer::buildBoardLayers() {
    _rotationLayer = engine::Layer::create();
    _battleLayer->addChild(_rotationLayer, kRotationLayerZ, kRotationLayerTag);

    int z = kLowestSubLayerZ;
    for (WeakPtr<Node>* layer :
         {&_bubbleLayer, &_itemLayer, &_snowLayer, &_spiderLayer, &_smogLayer, &_bombEffectLayer}) {
        *layer = Node::create();
        _rotationLayer->addChild(*layer, z++);
    }
    _rotationLayer->addChild(AnimationController::getInstance()->createAnimationBubbleNode(), kEffectHostZ);
}

Vec2 MGameLayer::getPre1Pos() const {
    return stage::role() ? stage::role()->getBubble1Position() : Vec2();
}

Vec2 MGameLayer::getPre2Pos() const {
    return stage::role() ? stage::role()->getBubble2Position() : Vec2();
}

void MGameLayer::setRestBubbleCount(int count) {
    if (MEFXShootingRole* shooter = stage::role())
        shooter->updateBubbleStepNum(count);
}

void MGameLayer::popBubbles(unsigned count, float delay, const Vec2& from) {
    _bonusCount = count;
    _bonusPoint = from;
    scheduleOnce([this](float) { startBonus(); }, delay, kBonusTimer);
}

void MGameLayer::startBonus() {
    // The fanfares of a win each have a tempo of their own.
    Sound::Shared()->pauseBackgroundMusic();
    Sound::Shared()->playSoundEffect("youwin.mp3");
    // With no shots left there is nothing to throw, and the win follows at once.
    if (_bonusCount == 0)
        GameCenterController::getInstance()->gameSuccess();
    else
        schedule([this](float) { throwBonusBubble(); }, Timing::every(0), kBonusTimer);
}

void MGameLayer::throwBonusBubble() {
    // The end is noticed one call after the last throw: with a count of 2, two calls throw and the
    // third stops the timer.
    if (_bonusCount == 0) {
        unschedule(kBonusTimer);
        GameCenterController::getInstance()->beforeGameSuccess(1.1f);
        return;
    }

    Random& chance = Random::effects();
    // Without a role or a bubble the count stays as it is, and the next frame tries again.
    MBubble* bubble = stage::role() ? MBubble::create(chance.below(BubbleId::kPlayColorCount)) : nullptr;
    if (!bubble)
        return;
    bubble->toOtherLayer(stage::role());
    bubble->setRotation(0);
    bubble->setStepBubbleType();
    bubble->setPosition(_bonusPoint);

    const int x = chance.below(static_cast<int>(screen::windowSize().width));
    const int y = 350 + chance.below(300);
    const auto height = static_cast<float>(300 + chance.below(200));
    // Lowered before it is shown: the first of 5 throws puts 4 on the shooter.
    setRestBubbleCountCallback(static_cast<int>(--_bonusCount));
    constexpr float flightTime = 1;
    bubble->runAction(act::jumpTo(flightTime, {x, y}, height, 1));
    bubble->showLater(flightTime, [bubble] { bubble->amx_disappear_callback(0); });
}

bool MGameLayer::onTouchBegan(Touch*) {
    return true;
}

void MGameLayer::onTouchEnded(Touch*) {
    auto* level = GameCenterController::getInstance();
    if (level->getMoveDown() || level->getMoveUp())
        level->speedupMoveCamera();
}

// A clicked bubble earns 200 points and another 100, whatever score is passed in. The last one to
// fall in a won game also reports that the drop is over.
void MGameLayer::box2dBubbleDieCallback(const Vec2&, int, int stillFalling, Box2dBubble* bubble) {
    if (!bubble)
        return;
    screen::game()->addScore(bubble->getIsClick() ? 200 : 100);
    if (stillFalling == 0 && screen::game()->getGameWinFlag())
        GameCenterController::getInstance()->box2dDropFinished();
}
