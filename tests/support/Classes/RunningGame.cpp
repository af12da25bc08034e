/*
 * Boots the whole app inside a test and steers it from loading to title, map and level. Each step
 * calls the one before it, and launch returns at once when the app exists, so a test may begin
 * with whichever step it needs. Waiting is done by ticking frames until a condition holds.
 */
#include "tests/support/Classes/RunningGame.h"

#include "Classes/Game/Guide/GuideLevelController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/GameApplication.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "engine/base/TaskPool.h"
#include "engine/net/Exchange.h"
#include "engine/scene/Director.h"
#include "java/Jni.h"
#include "tools/scene/SceneCompiler.h"

using namespace engine;

extern "C" void vexel_android_app_init(JNIEnv* env);

namespace support {

RunningGame::RunningGame() {
    freshStage();
    // Every request is answered at once with an error, so no test depends on a network.
    Exchange::setTransport([](const HttpRequest&) { return HttpResponse{.error = "tests run offline"}; });
}

void RunningGame::launch() {
    if (app)
        return;
    vexel_android_app_init(java::environment());
    app = dynamic_cast<GameApplication*>(Application::getInstance());
    EXPECT_TRUE(app->applicationDidFinishLaunching());
    app->applicationDidBecomeActive();
    // Loaded before the first frame, so that every run counts the same frames.
    TaskPool::getInstance()->waitUntilIdle();
}

MMainUsedScene* RunningGame::goToTitle() {
    launch();
    MMainUsedScene* scene = TzSceneMng::getInstance()->getUIScene();
    // A missing loading layer alone is not enough: the scene must also be running, which takes a
    // frame after the launch.
    EXPECT_TRUE(runUntil([&] { return scene->isRunning() && !scene->getLoadingLayer(); })) << "loading does not end";
    return scene;
}

MHomeLayer* RunningGame::goToMap() {
    MMainUsedScene* scene = goToTitle();
    // Without a main layer there is no title to leave, and the map is used as it stands.
    if (scene->getMainLayer())
        scene->openHomeLayerConfig();
    tick();
    return scene->getMHomeLayer();
}

// Number counts from 1 and level from 0: level 3 is index 2, and it is unlocked only when the last
// level is below 2, so later progress is kept.
MNorGameScene* RunningGame::enterLevel(int number, bool withTutorial) {
    auto* scenes = TzSceneMng::getInstance();
    // A level that still runs is left first, since the title and the map belong to the other
    // scene.
    if (scenes->getGameScene())
        scenes->openUIIslandScene();
    goToTitle();
    const int level = number - 1;
    if (MPlayerData::getInstance()->getLastLevel() < level)
        MPlayerData::getInstance()->unLockLevel(number);
    GuideLevelController::getInstence()->setIsGuideLevelFinished(MMapData::getInstance()->getGuideLevelType(level),
                                                                 !withTutorial);
    goToMap();

    auto* game = GameModelController::getInstance();
    // The model must know its level before startMainGame builds the scene from it.
    game->newGameModel();
    game->setLevelName(number);
    game->setLevel(level);
    scenes->startMainGame();
    tick();
    return scenes->getGameScene();
}

void RunningGame::putScene(const std::string& name, const std::string& xml) {
    overlay.write(name + ".nimbrel", tools::compileScene(xml));
}

Node* RunningGame::find(const std::string& name) {
    return Director::getInstance()->getRunningScene()->findDescendant(name);
}

Node* RunningGame::waitFor(const std::string& name, float seconds) {
    // The node is looked up anew each time, as it may appear or be replaced between frames.
    return runUntil([&] { return find(name) && find(name)->isShown(); }, seconds) ? find(name) : nullptr;
}

} // namespace support
