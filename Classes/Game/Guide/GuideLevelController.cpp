/*
 * Opens the tutorial layer in a single slot, passes steps on to it and stores which tutorials are
 * finished. Level 0 takes another way: addStep1Guide shows a hint, a tap leads to
 * onStep1TouchCallBack, and finishCallBack hands the game over to the player. That last step also
 * runs when no hint can be shown, since the level would otherwise never accept a touch.
 */
#include "Classes/Game/Guide/GuideLevelController.h"

#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/Guide/GuideLevelLayer.h"
#include "Classes/Game/HertSytem/HertController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Game/Setting/MSettingController.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/action/Actions.h"
#include "engine/base/Strings.h"
#include "engine/files/Plist.h"
#include "engine/files/Settings.h"
#include "engine/input/EventListener.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

constexpr int kInLevelZ = 150;
constexpr int kOverSceneZ = 2000;

// The key under which a finished tutorial is saved; key 3 becomes "New_IsGuideLevel3". Changing
// the format would make saved progress unreadable.
std::string finishedKey(int key) {
    return format("New_IsGuideLevel%d", key);
}

/// By the menu or its question whether to give up, or because the player has given up.
bool isHeldUp() {
    return MSettingController::getController()->isSettingView() || HertController::getInstance()->isHertLayer() ||
           GameCenterController::getInstance()->isDecided();
}

} // namespace

GuideLevelController::GuideLevelController() : _tutorials(readPlist("GuideLevel.plist")) {}

GuideLevelController* GuideLevelController::getInstence() {
    static auto* controller = new GuideLevelController;
    return controller;
}

const Value& GuideLevelController::getTutorial(int key) const {
    return _tutorials[std::to_string(key)];
}

bool GuideLevelController::isGuideLevelFinished(int key) const {
    return getTutorial(key).isEmpty() || Settings::getInstance()->getBool(finishedKey(key));
}

void GuideLevelController::setIsGuideLevelFinished(int key, bool finished) {
    Settings::getInstance()->setBool(finishedKey(key), finished);
}

// During a game the layer goes into the game's wrapper, otherwise high above the UI scene.
void GuideLevelController::openGuideLevelLayer() {
    _layer.remove();
    if (const MNorGameScene* game = TzSceneMng::getInstance()->getGameScene())
        _layer.open(game->getGameWrapperLayer(), kInLevelZ, &GuideLevelLayer::Layer);
    else
        _layer.open(screen::uiScene(), kOverSceneZ, &GuideLevelLayer::Layer);
}

// A key without a tutorial returns before the slot is touched, so a tutorial already open stays.
void GuideLevelController::startGuideLayer(int key) {
    if (getTutorial(key).isEmpty())
        return;
    openGuideLevelLayer();
    if (GuideLevelLayer* layer = _layer.get())
        layer->startGuideLayer(key);
}

void GuideLevelController::nextStep() {
    if (GuideLevelLayer* layer = _layer.get())
        layer->nextStep();
}

// Level 0 returns false because finishCallBack starts the touch handling later; a caller that did
// so as well would start it twice.
bool GuideLevelController::startCustomGuideLevel(int level) {
    if (level == 0)
        addStep1Guide();
    return level != 0;
}

void GuideLevelController::addStep1Guide() {
    // The hint would cover the menu of a pause that was made during the opening.
    if (Scene* game = screen::gameScene(); game && isHeldUp()) {
        // Tries again through an action on the game scene, so the waiting ends with that scene.
        game->runAction(act::after(0, addStep1Guide));
        return;
    }
    QCoreLayer* hint = screen::gameScene() ? QCoreLayer::Layer("Level01") : nullptr;
    if (!hint) {
        finishCallBack(nullptr);
        return;
    }
    CoreFunc::SmartScaleHeightNoContentSize(hint->getSbxVarByName("controlNode"));
    screen::setTextId(hint->getSbxVarByName<Label>("lb"), "1116");
    screen::gameScene()->addChild(hint, kOverSceneZ);

    // Nobody can shoot while the hint is up, so a tap beside its button dismisses it too.
    TouchListener* elsewhere = TouchListener::createBlocker();
    // The hint carries the listener, so taps beside the button are blocked from the start, though
    // nothing dismisses the hint until "in" has played.
    hint->addListener(elsewhere);
    // Until it has been seen it stays, also for who has begun to aim.
    screen::play(hint, "in", [elsewhere, seen = WeakPtr<QCoreLayer>(hint)] {
        // The hint may be gone by the time the animation reports back, hence the weak pointer.
        if (QCoreLayer* hint = seen.get()) {
            // Button and outside tap share this one callback, so that two quick taps do not play
            // "out" and start the touch handling twice.
            const auto dismiss = screen::once([hint] { onStep1TouchCallBack(hint); });
            hint->setClickCallback([dismiss](Node*) { dismiss(); });
            elsewhere->onEnded = [dismiss](Touch*) { dismiss(); };
        }
    });
}

void GuideLevelController::onStep1TouchCallBack(Node* hint) {
    screen::play(hint, "out", [hint] { finishCallBack(hint); });
}

// `hint` is null when none was shown. The game is looked up afresh because its scene may have
// ended during the "out" animation.
void GuideLevelController::finishCallBack(Node* hint) {
    screen::remove(hint);
    MNorGameScene* game = TzSceneMng::getInstance()->getGameScene();
    if (!game)
        return;
    if (MEFXShootingRole* shooter = game->getMEFXShootingRole())
        shooter->setSwapEnabled(true);
    game->initGameTouch();
}
