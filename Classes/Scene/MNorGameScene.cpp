/*
 * Assembles the layers of one level and serves as the place where other code finds them. config()
 * builds the wrappers first, then the screens inside and around them, then enters the level and
 * starts the updates that drive the agenda. The board, shooter, effects and item bar sit in the
 * camera wrapper inside the game wrapper, so they scale and shake together; backdrop, top bar,
 * buddies and popups hang on the scene itself and stay still. The members are weak pointers: the
 * scene graph owns the layers, and a getter may return null.
 */
#include "Classes/Scene/MNorGameScene.h"

#include "Classes/Game/Bubble/Buddy/AlertEffect.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GamePower/GameItemLayer.h"
#include "Classes/Game/GameUI/BuddyLayer.h"
#include "Classes/Game/GameUI/GameBackdropLayer.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Game/GameUI/MGameOverFailLayer.h"
#include "Classes/Game/GameUI/MGameOverLayer.h"
#include "Classes/Game/GameUI/MGameTopBar.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Scene/GameSceneOrder.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/action/Actions.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/draw/LayerGradient.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Director.h"

using namespace engine;
namespace Z = GameSceneOrder;

namespace {

/// Adds the node unless it could not be made, and hands it on.
template <class T>
T* attach(Node* parent, T* node, int z) {
    // Null passes straight through, so callers can add and test in one expression.
    if (node)
        parent->addChild(node, z);
    return node;
}

/// Shows the picture with its bottom centre at that height, and returns the height of its top.
float stackPicture(Node* layer, int tag, const std::string& file, float y) {
    // The sprite is found again by its tag, so a repeated call changes the picture and adds no
    // second sprite. A picture 600 high placed at 0 returns 600, the height at which the next one
    // starts.
    auto* sprite = dynamic_cast<Sprite*>(layer->getChildByTag(tag));
    if (!sprite) {
        sprite = create<Sprite>();
        sprite->setAnchorPoint({0.5f, 0});
        sprite->setPosition(Director::getInstance()->getWinSize().width / 2, y);
        layer->addChild(sprite, 0, tag);
    }
    sprite->setTexture(file);
    return y + sprite->getContentSize().height;
}

} // namespace

MNorGameScene* MNorGameScene::create() {
    return engine::create<MNorGameScene>();
}

bool MNorGameScene::config() {
    // The wrappers come first because the screens are added to them. beforeEnterGame() follows the
    // screens, and updates start last, so a level whose screens failed is neither entered nor
    // updated.
    addWrappers();
    if (CoreFunc::isWideScreen())
        addSideStrips();
    if (!addScreens())
        return false;
    GameCenterController::getInstance()->beforeEnterGame();
    scheduleUpdate();
    return true;
}

void MNorGameScene::update(float dt) {
    // A level that has been left stays on stage until the frame ends.
    if (stage::scene() == this)
        _agenda.advance(dt);
}

void MNorGameScene::addWrappers() {
    _gameWrapper = attach(this, Layer::create(), Z::kGameWrapper);
    // With the anchor at the bottom centre, scaling leaves the bottom edge where it is and spreads
    // evenly to both sides.
    _gameWrapper->setAnchorPoint({0.5f, 0});
    CoreFunc::SmartScaleHeight(_gameWrapper);
    _cameraWrapper = attach(_gameWrapper, Layer::create(), Z::kCameraWrapper);
}

void MNorGameScene::addSideStrips() {
    constexpr int kLeftTag = 100;
    constexpr int kRightTag = 101;
    constexpr std::uint8_t kTopAlpha = 100;
    const Size visible = Director::getInstance()->getVisibleSize();
    // Half of the width the content leaves free: 1000 visible and 640 of content give (1000 - 640)
    // / 2 = 180, so the strips start at x = 0 and x = 820.
    const float margin = (visible.width - CoreFunc::getScaleContentSize().width) / 2;
    for (const auto& [tag, x] : {std::pair(kLeftTag, 0.0f), std::pair(kRightTag, visible.width - margin)}) {
        auto* strip =
            engine::create<LayerGradient>(withAlpha(Color3B::white(), kTopAlpha), withAlpha(Color3B::white(), 0));
        strip->setContentSize({margin, visible.height});
        strip->setPositionX(x);
        addChild(strip, Z::kSideStrips, tag);
    }
}

// While they are made, the screens find those before them through this scene's getters.
bool MNorGameScene::addScreens() {
    // The order matters, since a screen can find only what was made before it. A missing board,
    // buddy layer, item bar or top bar ends the build with false; the backdrop, alert and shooter
    // may be absent.
    _backdrop =
        attach(this, GameBackdropLayer::Layer(MapLevelController::getInstance()->getBgLevelType()), Z::kBackdrop);
    if (!(_gameLayer = attach(_cameraWrapper, MGameLayer::Layer(), Z::kBoard)))
        return false;
    if (!(_buddyLayer = attach(this, engine::create<BuddyLayer>(), Z::kBuddies)))
        return false;
    if (!(_itemLayer = attach(_cameraWrapper, GameItemLayer::Layer(), Z::kItemBar)))
        return false;
    _alert = attach(this, AlertEffect::LoadFromSBXI("AlertEffect"), Z::kGameWrapper);
    if (!(_topBar = attach(this, MGameTopBar::Layer(), Z::kTopBar)))
        return false;
    _topBar->setPositionX(Director::getInstance()->getWinSize().width / 2);
    adjustTopNodePosition(_topBar, 0);
    _shootingRole = attach(_cameraWrapper, MEFXShootingRole::Layer(), Z::kShooter);
    attach(_cameraWrapper, AnimationController::getInstance()->createAnimationNode(), Z::kEffects);
    return true;
}

GameBackdropLayer* MNorGameScene::getGameBackdropLayer() const {
    return _backdrop;
}

MGameLayer* MNorGameScene::getMGameLayer() const {
    return _gameLayer;
}

MEFXShootingRole* MNorGameScene::getMEFXShootingRole() const {
    return _shootingRole;
}

MGameTopBar* MNorGameScene::getMGameTopBar() const {
    return _topBar;
}

MShooterLayer* MNorGameScene::getShootLayer() const {
    // The launcher belongs to the shooting role, so there is none until addScreens() has made that
    // role. The touch methods test for this.
    return _shootingRole ? _shootingRole->getShooterLayer() : nullptr;
}

GameItemLayer* MNorGameScene::getGameItemLayer() const {
    // The board and the buddy layer are made before the item bar, so asking for it during their
    // creation ends in this report.
    if (!_itemLayer)
        log::assertion("the game scene has no item bar");
    return _itemLayer;
}

BuddyLayer* MNorGameScene::getBuddyLayer() const {
    if (!_buddyLayer)
        log::assertion("the game scene has no buddy layer");
    return _buddyLayer;
}

Layer* MNorGameScene::getBGEffectLayer() {
    // Needs the camera wrapper, so the result is null until config() has run addWrappers().
    if (!_effectLayer && _cameraWrapper)
        _effectLayer = attach(_cameraWrapper, Layer::create(), Z::kBackdropEffects);
    return _effectLayer;
}

Size MNorGameScene::getAfterSmartScaleContentSize() const {
    // Before the wrapper exists, the scene's own size stands in.
    return _gameWrapper ? _gameWrapper->getContentSize() : getContentSize();
}

void MNorGameScene::updateMGameOverLayer(bool win, int) {
    if (!win)
        attach(this, MGameOverFailLayer::Layer(), Z::kPopup);
    else if (auto* popup = attach(this, MGameOverLayer::Layer(), Z::kPopup))
        popup->setContent();
}

void MNorGameScene::initGameTouch() {
    // exchange() sets the flag and returns its old value, so the first call opens the touch input
    // and later ones do nothing. closeGameTouch() leaves the flag set: after it, either
    // openGameTouch() is called directly or resetGameTouch() must come first.
    if (!std::exchange(_touchInitialised, true))
        openGameTouch();
}

void MNorGameScene::openGameTouch() {
    if (auto* launcher = getShootLayer())
        launcher->openTouch();
}

void MNorGameScene::closeGameTouch() {
    if (auto* launcher = getShootLayer())
        launcher->closeTouch();
}

void MNorGameScene::shakeScreen() {
    static constexpr Vec2 kOffsets[] = {{0, -5}, {-5, -5}, {-5, -5}, {2.5f, 5}, {-5, 0},
                                        {5, -5}, {-5, -5}, {0, -5},  {0, 0}};
    constexpr float kMoveSeconds = 1.0f / 30;
    // The wrapper is tested before the flag is set; otherwise a call without a wrapper would leave
    // the flag set with no action to clear it. A shake during a shake is refused because it would
    // take a displaced position for the resting one.
    if (!_gameWrapper || std::exchange(_shaking, true))
        return;
    std::vector<Action*> steps;
    // Each target is counted from the resting position, not from the previous step: from (320, 0)
    // the offset (2.5, 5) leads to (322.5, 5). The nine moves take 9 / 30 = 0.3 seconds, and the
    // final zero offset brings the wrapper back exactly.
    for (const Vec2 offset : kOffsets)
        steps.push_back(act::moveTo(kMoveSeconds, _gameWrapper->getPosition() + offset));
    // Comes last in the sequence, so the next shake is accepted only when the wrapper is at rest
    // again.
    steps.push_back(act::call([this] { _shaking = false; }));
    _gameWrapper->runAction(act::sequence(steps));
}

void MNorGameScene::openAlertEffect() {
    if (_alert)
        _alert->playAnim("open");
}

void MNorGameScene::closeAlertEffect() {
    if (!_alert)
        return;
    // The node is hidden and not removed, so openAlertEffect() can play on it again.
    _alert->stopAllActions();
    _alert->setVisible(false);
}

void MNorGameScene::updateBackgroundLayer() {
    constexpr int kUpperTag = 1;
    constexpr int kLowerTag = 2;
    // Made on first use at the backdrop's own depth. As a later sibling it is drawn over the
    // backdrop.
    if (!_pictureLayer)
        _pictureLayer = attach(this, Layer::create(), Z::kBackdrop);
    const int number = MapLevelController::getInstance()->getBgLevelType();
    // The lower picture goes first, because its top is where the upper one begins. Number 3 puts
    // _game_bg_3_1.jpg at the bottom and _game_bg_3.jpg above it.
    const float seam = stackPicture(_pictureLayer, kLowerTag, format("_game_bg_%d_1.jpg", number), 0);
    stackPicture(_pictureLayer, kUpperTag, format("_game_bg_%d.jpg", number), seam);
}

void MNorGameScene::onOkClick(Ref* sender, ControlEvent) {
    // A null sender, or one that is no node, gives null here and is ignored, as are buttons with
    // tags other than 1 and 2.
    const auto* button = dynamic_cast<Node*>(sender);
    if (button && (button->getTag() == 1 || button->getTag() == 2))
        TzSceneMng::getInstance()->startScene(TzSceneMng::kTargetMap);
}
