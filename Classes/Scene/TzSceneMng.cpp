#include "Classes/Scene/TzSceneMng.h"

#include "Classes/Game/GamePower/GamePowerLuckController.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/RollRing/DebugWindow.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/GameApplication.h"
#include "Classes/Scene/Clouds.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "Classes/Tool/GetText.h"
#include "engine/base/Random.h"
#include "engine/scene/Director.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

constexpr int kCloudsZ = 10000;
constexpr int kFirstLuckyBoxLevel = 39;

/// Notes whether the player opened a lucky box in the level that they leave.
void settleLuckyBoxes() {
    if (GameModelController::getInstance()->getGameLevel() < kFirstLuckyBoxLevel)
        return;
    auto* boxes = GamePowerLuckController::getInstance();
    if (!boxes->getIsPlayerOpenBox()) {
        boxes->addOpenBoxTime(0);
        boxes->setNotKeepClick(boxes->getNotKeepClick() + 1);
        boxes->setIsSpeicalBox(false);
        return;
    }
    boxes->setNotKeepClick(0);
    if (boxes->getOpenBoxTime() <= 0) {
        boxes->setIsSpeicalBox(false);
        boxes->setIsPlayerOpenBox(false);
    }
}

} // namespace

TzSceneMng::TzSceneMng() = default;

TzSceneMng::~TzSceneMng() = default;

TzSceneMng* TzSceneMng::getInstance() {
    static auto* manager = new TzSceneMng;
    return manager;
}

MMainUsedScene* TzSceneMng::getUIScene() const {
    return _uiScene;
}

MNorGameScene* TzSceneMng::getGameScene() const {
    return _gameScene;
}

void TzSceneMng::setUIScene(MMainUsedScene* scene) {
    _uiScene = scene;
}

void TzSceneMng::setGameScene(MNorGameScene* scene) {
    _gameScene = scene;
}

void TzSceneMng::runScene(Scene* scene) {
    DebugWindow::detach();
    Director::getInstance()->replaceScene(scene);
}

void TzSceneMng::startGame() {
    openHomeScreen();
}

void TzSceneMng::openHomeScreen() {
    if (!_uiScene)
        _uiScene = MMainUsedScene::create();
    runScene(_uiScene);
    MPlayerData::getInstance();
    _uiScene->startLoading();
}

void TzSceneMng::startMainGame() {
    if (_gameState == kStateGame)
        return;
    _gameState = kStateGame;
    // Known before it is built: its screens look for each other through it.
    _gameScene = MNorGameScene::create();
    runScene(_gameScene);
    _gameScene->config();
}

void TzSceneMng::openUIIslandScene() {
    settleLuckyBoxes();
    if (_gameState != kStateGame)
        return;
    _gameState = kStateUI;
    _gameScene = nullptr;
    if (!_uiScene)
        return;
    runScene(_uiScene);
    _uiScene->config();
}

void TzSceneMng::openUILevelScene(int) {
    const bool leavesLevel = _gameState == kStateGame;
    openUIIslandScene();
    if (leavesLevel)
        MapLevelController::getInstance()->openLevelLayer(GameModelController::getInstance()->getGameLevel());
}

void TzSceneMng::resetGameByGameVideo() {
    if (!_gameScene)
        return;
    _gameScene->removeFromParent();
    _gameScene = nullptr;
    _gameState = kStateUI;
}

void TzSceneMng::startScene(int target) {
    _target = target;
    clouds::close(screen::comingScene(), kCloudsZ, [this](Node* closed) { startSceneFinished(closed); });
}

void TzSceneMng::startSceneFinished(Node* closed) {
    startSceneAdFinished(closed);
}

void TzSceneMng::startSceneAdFinished(Node* closed) {
    switchToTarget();
    clouds::open(closed, kCloudsZ);
}

void TzSceneMng::startSceneFinished2(Node* opened) {
    opened->removeFromParent();
}

void TzSceneMng::switchToTarget() {
    switch (_target) {
    case kTargetGame: return startMainGame();
    case kTargetLevelDialog: return openUILevelScene(GameApplication::getIsLevelAllOpen() ? 1 : 0);
    case kTargetMap: return openUIIslandScene();
    }
}

CreateBubbleItem* TzSceneMng::randomAnim() {
    struct Effect {
        const char* file;
        const char* tip;
    };
    static constexpr Effect kEffects[] = {{"CloudEffect2", "1116"}, {"CloudEffect3", "1118"}, {"CloudEffect4", "1117"}};
    const Effect& effect = kEffects[std::lround(2 * Random::effects().unit())];
    auto* item = CreateBubbleItem::LoadFromSBXI(effect.file);
    if (!item)
        return nullptr;
    if (auto* label = item->getByName<Label>("lb"))
        label->setString(GetText::Shared()->getStr(effect.tip));
    CoreFunc::SmartScaleHeightNoContentSize(item->getByName("controlNode"));
    return item;
}
