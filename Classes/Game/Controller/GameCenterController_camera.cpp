/*
 * Moves the camera over boards that are higher than the screen by shifting the wrapper layer
 * vertically. Position 0 shows the bottom, where play takes place, and a negative position shows
 * the top. At entry the wrapper is set to the top, and moveCameraDown brings it back and then
 * enters the game; during play moveCameraUpDown makes a round trip with touch closed. The travel
 * times of all pans depend on the shared _cameraSpeed, so it must be set before an action is
 * built.
 */
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/GameBackdropLayer.h"
#include "Classes/Game/GameUI/MGameTopBar.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Scene/MNorGameScene.h"
#include "engine/action/Actions.h"

using namespace engine;

namespace {

// Applies at camera speed 1; the speeds below are factors of it.
constexpr float kPointsPerSecond = 800;
constexpr float kDescentSpeed = 0.5f;
constexpr float kHurriedSpeed = 5;
constexpr float kLookUpSlowness = 1.5f;
constexpr float kLookUpPause = 1;
/// A board that is no higher above the screen than this is not worth a descent.
constexpr float kOverhangWithoutDescent = 50;
constexpr int kDescentTag = 11;

Node* camera() {
    return stage::scene() ? stage::scene()->getCameraWrapperLayer() : nullptr;
}

GameBackdropLayer* backdrop() {
    return stage::scene() ? stage::scene()->getGameBackdropLayer() : nullptr;
}

float boardTop() {
    return MBubbleMng::getInstance()->getTopYofBubbleLayer();
}

} // namespace

// With the play area ending at 900 and the board at 1500 this gives -600: the wrapper has to sink
// by 600 to show the top.
float GameCenterController::getCameraTopY() const {
    return stage::playTop() - boardTop();
}

// A distance of 600 takes 0.75 seconds at speed 1 and 1.5 at the descent's 0.5. The sign does not
// matter.
float GameCenterController::getCameraTravelTime(float distance) const {
    return std::abs(distance) / kPointsPerSecond / _cameraSpeed;
}

void GameCenterController::initCameraPostion() {
    // A wheel may hang lower than other boards do, and then has nothing above the screen to show.
    const float top = MBubbleMng::getInstance()->getCurrentOffset();
    if (!camera() || top - stage::size().height <= kOverhangWithoutDescent)
        return;
    const float screenHeight = screen::windowSize().height;
    // Measured before the wrapper is moved at the end, since its position is part of the
    // conversion.
    const float worldTop = camera()->convertToWorldSpace({0, top}).y;
    if (worldTop >= screenHeight && backdrop())
        backdrop()->setHeight(screenHeight * stage::kPlayShareOfHeight - worldTop);
    camera()->setPositionY(getCameraTopY());
}

void GameCenterController::moveCameraDown() {
    Node* wrapper = camera();
    if (!wrapper)
        return;
    // Must precede the action, whose duration is fixed when it is built.
    _cameraSpeed = kDescentSpeed;
    setMoveDown(getCameraMoveDownAction());
    // initCameraPostion has left a low board where it was, so there is no way to travel and the
    // level is entered at once.
    if (wrapper->getPositionY() == 0) {
        wrapper->stopAllActions();
        return enterGame();
    }

    Action* descent = act::sequence({getMoveDown(), act::call([this] {
                                         enterGame();
                                         moveCameraDownFinish();
                                     })});
    // The tag lets speedupMoveCamera find the descent, and the speed wrapper lets it quicken an
    // action whose duration is already fixed.
    wrapper->runAction(act::tagged(kDescentTag, act::speed(descent, 1)));
    // The backdrop gets the camera's own travel time, so that both arrive together.
    if (backdrop())
        backdrop()->startAnim(getCameraTravelTime(wrapper->getPositionY()));
}

void GameCenterController::moveCameraDownFinish() {
    const bool firstLevel = MPlayerData::getInstance()->getLastLevel() == 0;
    if (firstLevel && screen::isStoryMode() && stage::topBar())
        stage::topBar()->playAnim("1");
}

// Looking up is slower than coming down: a distance of 600 takes 1.125 seconds at speed 1.
Action* GameCenterController::getCameraMoveUpAction() const {
    const float target = getCameraTopY();
    const float from = camera() ? camera()->getPositionY() : 0;
    return act::moveTo(getCameraTravelTime(from - target) * kLookUpSlowness, {0, target});
}

Action* GameCenterController::getCameraMoveDownAction() const {
    return act::moveTo(getCameraTravelTime(camera() ? camera()->getPositionY() : 0), {});
}

void GameCenterController::moveCameraUpDown() {
    _cameraSpeed = 1;
    Node* wrapper = camera();
    if (!wrapper || boardTop() < stage::size().height)
        return;
    // Touch stays closed until the last callback of the sequence, so no shot can be aimed while
    // the board is moving.
    stage::scene()->closeGameTouch();
    setMoveUp(getCameraMoveUpAction());
    // Timed from the top, where the camera will be by then.
    setMoveDown(act::moveTo(getCameraTravelTime(getCameraTopY()), {}));
    setMoveUpCallback(act::call([this] { setMoveUp(nullptr); }));
    setMoveDownCallback(act::call([this] {
        setMoveDown(nullptr);
        // The shot that started the pan may also have won the level.
        if (stage::scene() && !GameModelController::getInstance()->isGameWin())
            stage::scene()->openGameTouch();
    }));
    // An earlier pan would otherwise go on setting the same position as the new one.
    wrapper->stopAllActions();
    wrapper->runAction(act::sequence(
        {getMoveUp(), act::delay(kLookUpPause), getMoveUpCallback(), getMoveDown(), getMoveDownCallback()}));
}

void GameCenterController::speedupMoveCamera() {
    // The speed is only ever compared with the constant it was set from, so the exact test holds,
    // and further touches change nothing.
    if (_cameraSpeed == kHurriedSpeed || !camera())
        return;
    _cameraSpeed = kHurriedSpeed;
    if (backdrop())
        backdrop()->setSpeed(kHurriedSpeed);
    // With no tagged descent under way the cast gives null and only the speeds are changed.
    if (auto* descent = dynamic_cast<Speed*>(camera()->getActionByTag(kDescentTag)))
        descent->setSpeed(kHurriedSpeed);
}
