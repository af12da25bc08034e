/*
 * Fills a bar as steps are counted during a level and, once it is full, lets a tap exchange the
 * launcher's bubble for a drawn one. onNodeLoaded() builds the bar and listens for the step event,
 * which onStep() turns into a percentage. A tap passes through open(), sendTrail() and loadProp();
 * between the first and the last, both the box and the launcher are marked not ready. Whether the
 * box is full is read from the bar itself.
 */
#include "Classes/Game/GamePower/GamePowerPropBox.h"

#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GamePower/GameItemLayer.h"
#include "Classes/Game/GamePower/GamePowerLuckController.h"
#include "Classes/Game/GamePower/Weights.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/NativeUtils.h"
#include "engine/action/Actions.h"
#include "engine/draw/ParticleSystemQuad.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/input/EventListener.h"

using namespace engine;

namespace {

constexpr int kStepsToFill = 15;
constexpr float kFull = 100;
/// The index of the level whose tutorial introduces the box, and the tag of that tutorial in the game scene.
constexpr int kIntroLevel = 15;
constexpr int kTutorialTag = 1000;
constexpr float kTrailTime = 0.5f;

bool isIntroLevel() {
    return screen::game()->getLevel() == kIntroLevel;
}

void moveInto(Node* parent, Node* node) {
    if (!parent || !node)
        return;
    // The world position has to be read while the node still hangs under its old parent, or it
    // would jump on the screen.
    node->setPosition(parent->convertToNodeSpace(node->getWorldPosition()));
    screen::moveTo(node, parent);
}

void startLevel() {
    GameCenterController::getInstance()->announceLevelStart();
    // On the tutorial's level, the launcher's updates and the game's touch handling are set going
    // here, after the box has been used.
    if (isIntroLevel() && stage::launcher()) {
        stage::launcher()->scheduleUpdate();
        stage::scene()->initGameTouch();
    }
}

} // namespace

GamePowerPropBox::GamePowerPropBox() {
    bindMember("spProgress", _barPicture);
    bindMember("flash", _flash);
    bindControl("onButtonClick2", &GamePowerPropBox::onButtonClick2);
    setClickCallback([](Node*) { umEvent("ClickLuckBox"); });
}

void GamePowerPropBox::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    // The strong reference keeps the sprite alive after it leaves its parent. Parent and depth are
    // read before that, as the sprite no longer has a parent afterwards.
    const RefPtr<Sprite> picture = _barPicture;
    Node* parent = picture ? picture->getParent() : this;
    const int z = picture ? picture->getLocalZOrder() : 0;
    if (picture)
        picture->removeFromParent();

    _bar = engine::create<ProgressTimer>(picture.get());
    _bar->setType(ProgressTimer::Type::Bar);
    // A midpoint at the bottom and a change rate in height only make the bar rise from below at
    // full width.
    _bar->setMidpoint({0, 0});
    _bar->setBarChangeRate({0, 1});
    // The bar starts full, so steps do not move it until an opening has emptied it.
    _bar->setPercentage(kFull);
    _bar->setAnchorPoint({0.5f, 0.5f});
    _bar->setPosition(picture ? picture->getPosition() : Vec2());
    parent->addChild(_bar, z);
    if (_flash)
        _flash->setLocalZOrder(z + 1);

    addListener(CustomListener::create(GamePowerLuckController::kStepEvent, [this](const CustomEvent& event) {
        // The count is passed on by value, so onStep() can reset the stored one and still work
        // with the number it was given.
        onStep(*static_cast<int*>(event.userData));
    }));
}

void GamePowerPropBox::setOpacity(uint8_t opacity) {
    QCoreLayer::setOpacity(opacity);
    // The opacity may be set before onNodeLoaded() has made the bar.
    if (_bar)
        _bar->setOpacity(opacity);
}

bool GamePowerPropBox::isFull() const {
    return _bar->getPercentage() >= kFull;
}

void GamePowerPropBox::onStep(int count) {
    // While the bar is full the stored count is held at 0, so the next filling begins from
    // nothing. At step 15 the count is reset too, but the local value still gives 100 * 15 / 15 =
    // 100 and fills the bar; step 3 gives 20.
    if (isFull() || count >= kStepsToFill)
        GamePowerLuckController::getInstance()->setLuckBoxStepNum(0);
    if (!isFull())
        updatePercent(kFull * count / kStepsToFill);
}

void GamePowerPropBox::updatePercent(float percent) {
    _bar->setPercentage(percent);
    if (isFull())
        playAnim("infull");
}

void GamePowerPropBox::renewGamePowePropBox() {
    _ready = true;
    updatePercent(kFull);
}

void GamePowerPropBox::playGameOverAnim(bool won) {
    // A box that is not full uses the names ending in 1, such as "win1".
    playAnim(std::string(won ? "win" : "lose") + (isFull() ? "" : "1"));
}

int GamePowerPropBox::getRandomProp() const {
    using namespace BubbleId;
    // The tutorial's level has a fixed result. Elsewhere Rainbow, Fire and Snake are equally
    // likely, and Earthquake has weight 0.
    return isIntroLevel() ? Fire : drawOneOf({Rainbow, Earthquake, Fire, Snake}, {20, 0, 20, 20});
}

void GamePowerPropBox::playIdle() {
    // Each idle animation draws its successor when it ends, so the box keeps moving without a
    // timer.
    playAnim(std::to_string(drawOneOf({1, 2, 3}, {3, 3, 4})), [this] { playIdle(); });
}

void GamePowerPropBox::onButtonClick2() {
    if (!_ready || !stage::launcher())
        return;
    if (!isFull())
        screen::playThen(this, "nofull", [this] { playIdle(); });
    else if (isIntroLevel())
        leaveTutorialAndOpen();
    else
        open();
}

void GamePowerPropBox::leaveTutorialAndOpen() {
    auto* tutorial = dynamic_cast<QCoreLayer*>(stage::scene()->getChildByTag(kTutorialTag));
    // While the tutorial is already leaving, a second tap must not open the box again.
    if (!tutorial || screen::isPlaying(tutorial, "out"))
        return;
    if (auto* arrow = tutorial->getSbxVarByName<QCoreLayer>("arrow"))
        arrow->playAnim("out");
    screen::playThen(tutorial, "out", whileAlive(this, [this, tutorial] {
                         if (const Node* holder = tutorial->getSbxVarByName("box"))
                             moveInto(screen::itemBar(), holder->getChildByTag(1));
                         open();
                     }));
}

void GamePowerPropBox::open() {
    _ready = false;
    if (stage::launcher())
        stage::launcher()->setIsReady(false);
    // The timeline's callback key sends the trail; should it have none, its end does, or the launcher would wait for
    // ever.
    const auto sendOnce = screen::once([this] { sendTrail(); });
    // The callback key and the end of the animation share one guard, so whichever comes first
    // sends the trail and the other does nothing.
    screen::playThen(this, "fullend", [this, sendOnce] {
        sendOnce();
        playIdle();
    });
    setCallFuncCallback([sendOnce](Node*, int) { sendOnce(); });
}

void GamePowerPropBox::sendTrail() {
    if (ParticleSystemQuad* trail = screen::itemBar() ? ParticleSystemQuad::create("binglong.plist") : nullptr) {
        trail->setAutoRemoveOnFinish(true);
        trail->setPosition(511.44f, 247.31f);
        screen::itemBar()->addChild(trail, 1);
        // The flight takes as long as the emptying of the bar, so the trail arrives as the prop is
        // loaded. Stopping the system lets the last particles fade before it removes itself.
        trail->runAction(act::sequence({act::bezierTo(kTrailTime, {0, 456.04f}, {309, 413.61f}, {314.81f, 225.18f}),
                                        act::call([trail] { trail->stopSystem(); })}));
    }
    // At a quarter of the time the bar stands at 75. This runs without an item bar too, since
    // loadProp() hangs on its end.
    _bar->runAction(
        act::sequence({act::tween(kTrailTime, [this](Node*, float t) { _bar->setPercentage(kFull * (1 - t)); }),
                       act::call([this] { loadProp(); })}));
}

void GamePowerPropBox::loadProp() {
    // Set before the early returns, so the box does not stay locked when there is no launcher or
    // no bubble.
    _ready = true;
    MShooterLayer* launcher = stage::launcher();
    if (!launcher)
        return;
    launcher->setIsReady(true);
    if (screen::game()->getLevel() > kIntroLevel)
        screen::showInterstitial("After");
    if (!launcher->getShootBubble())
        return;

    if (QCoreLayer* flash = screen::itemBar() ? QCoreLayer::Layer("GamePowerPropBoxEffect") : nullptr) {
        // The place is taken from the present bubble, before the last line of this method replaces
        // it.
        flash->setPosition(screen::itemBar()->convertToNodeSpace(launcher->getShootBubble()->getWorldPosition()));
        screen::itemBar()->addChild(flash, 2);
        // The level starts when the flash has ended, or at once if there is none.
        screen::playAndRemove(flash, "1", startLevel);
    } else {
        startLevel();
    }
    // The exchange does not wait for the flash, which plays over the new bubble.
    launcher->setShootBubble(MBubLoader::matchBubble(getRandomProp()));
}
