/*
 * Runs the passage from title to game as a chain of callbacks, each step starting when the
 * animation before it has ended. Behind closed clouds enterHome() brings up the map and, for a
 * player whose last level is 0, either tells the story or goes straight to a level. The story ends
 * in its own pair of cloud animations around the start of level 0.
 */
#include "Classes/Game/Home/TitleTransition.h"

#include "Classes/Game/Home/MainLayer.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Scene/Clouds.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "Classes/Tool/Sound.h"

using namespace engine;

namespace {

constexpr int kStoryZ = 10001;
constexpr int kCloudsZ = 10002;
// The highest of the three, so that these clouds cover the story part while it is taken away.
constexpr int kStoryCloudsZ = 10003;
constexpr int kStoryLock = 128;

Node* addStoryClouds() {
    Node* clouds = CreateBubbleItem::LoadFromSBXI("CloudEffect1");
    if (clouds) {
        CoreFunc::swallowTouches(clouds);
        screen::comingScene()->addChild(clouds, kStoryCloudsZ);
    }
    return clouds;
}

Node* addStoryPart(const char* file) {
    Node* part = screen::effect(file);
    screen::uiScene()->addChild(part, kStoryZ);
    return part;
}

void leaveStory(Node* lastPart) {
    // Weak, because the part may be gone by the time the clouds have closed.
    screen::playAndRemove(addStoryClouds(), "Start1", [part = WeakPtr<Node>(lastPart)] {
        CoreFunc::unLockScreenByTag(kStoryLock);
        screen::remove(part);
        // The fresh model gets its level before the game starts on it.
        GameModelController::getInstance()->newGameModel();
        GameModelController::getInstance()->setLevel(0);
        TzSceneMng::getInstance()->startMainGame();
        screen::playAndRemove(addStoryClouds(), "End1");
    });
}

void tellStory() {
    // Held over both story parts and released in leaveStory() once the clouds have closed.
    CoreFunc::LockScreenByTag(kStoryLock);
    Sound::Shared()->playSoundEffect("_dahai.mp3");
    screen::playAndRemove(addStoryPart("Story_0"), "1", [] {
        const WeakPtr<Node> part = addStoryPart("Story_0_1");
        screen::play(part, "1", [part] { leaveStory(part); });
    });
}

void enterHome() {
    MMainUsedScene* scene = TzSceneMng::getInstance()->getUIScene();
    if (!scene)
        return;
    scene->openHomeLayerConfig();
    const bool isNewPlayer = MPlayerData::getInstance()->getLastLevel() == 0;
    if (isNewPlayer && screen::isStoryMode())
        tellStory();
    else if (isNewPlayer)
        MainLayer::toOneLevel();
}

} // namespace

void startTitleTransition(Node* scene) {
    clouds::close(scene, kCloudsZ, [](Node* closed) {
        enterHome();
        clouds::open(closed, kCloudsZ, [] { screen::showInterstitial("Before"); });
    });
}
