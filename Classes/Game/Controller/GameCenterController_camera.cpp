#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Controller/GameModelController.h"
#include "Classes/Game/Controller/MPlayerData.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/GameBackdropLayer.h"
#include "Classes/Game/GameUI/MGameTopBar.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/VqPlantformController.h"
#include "engine/action/Actions.h"

using namespace engine;

namespace {

constexpr float PointsPerSecond = 800;
constexpr float DescentSpeed = 0.5f;
constexpr float HurriedSpeed = 5;
constexpr float LookUpSlowness = 1.5f;
constexpr float LookUpPause = 1;
/// A board that is no higher above the screen than this is not worth a descent.
constexpr float OverhangWithoutDescent = 50;
constexpr int DescentTag = 11;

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

float GameCenterController::getCameraTopY() const {
    return stage::playTop() - boardTop();
}

float GameCenterController::getCameraTravelTime(float distance) const {
    return std::abs(distance) / PointsPerSecond / _cameraSpeed;
}

void GameCenterController::initCameraPostion() {
    const float top = boardTop();
    if (!camera() || top - stage::size().height <= OverhangWithoutDescent)
        return;
    const float screenHeight = stage::windowSize().height;
    const float worldTop = camera()->convertToWorldSpace({0, top}).y;
    if (worldTop >= screenHeight && backdrop())
        backdrop()->setHeight(screenHeight * stage::PlayShareOfHeight - worldTop);
    camera()->setPositionY(getCameraTopY());
}

void GameCenterController::moveCameraDown() {
    Node* wrapper = camera();
    if (!wrapper)
        return;
    _cameraSpeed = DescentSpeed;
    _movingDown = true;
    if (wrapper->getPositionY() == 0) {
        wrapper->stopAllActions();
        return enterGame();
    }

    Action* descent = act::sequence({getCameraMoveDownAction(), act::call([this] {
                                         enterGame();
                                         moveCameraDownFinish();
                                     })});
    wrapper->runAction(act::tagged(DescentTag, act::speed(descent, 1)));
    if (backdrop())
        backdrop()->startAnim(getCameraTravelTime(wrapper->getPositionY()));
}

void GameCenterController::moveCameraDownFinish() {
    const bool firstLevel = MPlayerData::getInstance()->getLastLevel() == 0;
    const int heartType = VqPlantformController::getInstance()->getHertPowerType();
    if (firstLevel && heartType == VqPlantformController::kHertPowerUnlimited && stage::topBar())
        stage::topBar()->playAnim("1");
}

Action* GameCenterController::getCameraMoveUpAction() const {
    const float target = getCameraTopY();
    const float from = camera() ? camera()->getPositionY() : 0;
    return act::moveTo(getCameraTravelTime(from - target) * LookUpSlowness, {0, target});
}

Action* GameCenterController::getCameraMoveDownAction() const {
    return act::moveTo(getCameraTravelTime(camera() ? camera()->getPositionY() : 0), {});
}

void GameCenterController::moveCameraUpDown() {
    _cameraSpeed = 1;
    Node* wrapper = camera();
    if (!wrapper || boardTop() < stage::size().height)
        return;
    stage::scene()->closeGameTouch();
    _movingUp = true;
    _movingDown = true;

    const auto arriveBack = [this] {
        _movingDown = false;
        // The shot that started the pan may also have won the level.
        if (stage::scene() && !GameModelController::getInstance()->isGameWin())
            stage::scene()->openGameTouch();
    };
    wrapper->stopAllActions();
    wrapper->runAction(act::sequence({getCameraMoveUpAction(), act::after(LookUpPause, [this] { _movingUp = false; }),
                                      act::moveTo(getCameraTravelTime(getCameraTopY()), {}), act::call(arriveBack)}));
}

void GameCenterController::speedupMoveCamera() {
    if (_cameraSpeed == HurriedSpeed || !camera())
        return;
    _cameraSpeed = HurriedSpeed;
    if (backdrop())
        backdrop()->setSpeed(HurriedSpeed);
    if (auto* descent = dynamic_cast<Speed*>(camera()->getActionByTag(DescentTag)))
        descent->setSpeed(HurriedSpeed);
}
