#include "Classes/Game/Home/TitleTransition.h"

#include "Classes/Game/Home/MainLayer.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "Classes/Tool/Sound.h"
#include "engine/draw/ParticleSystem.h"

using namespace engine;

namespace {

constexpr int kStoryZ = 10001;
constexpr int kCloudsZ = 10002;
constexpr int kStoryCloudsZ = 10003;
constexpr int kStoryLock = 128;

void cover(Node* scene, Node* layer, int z) {
    if (!scene || !layer)
        return;
    CoreFunc::swallowTouches(layer);
    scene->addChild(layer, z);
}

Node* addStoryClouds() {
    Node* clouds = CreateBubbleItem::LoadFromSBXI("CloudEffect1");
    cover(screen::comingScene(), clouds, kStoryCloudsZ);
    return clouds;
}

Node* addStoryPart(const char* file) {
    Node* part = screen::effect(file);
    screen::uiScene()->addChild(part, kStoryZ);
    return part;
}

void leaveStory(Node* lastPart) {
    screen::playAndRemove(addStoryClouds(), "Start1", [part = WeakPtr<Node>(lastPart)] {
        CoreFunc::unLockScreenByTag(kStoryLock);
        screen::remove(part);
        GameModelController::getInstance()->newGameModel();
        GameModelController::getInstance()->setLevel(0);
        TzSceneMng::getInstance()->startMainGame();
        screen::playAndRemove(addStoryClouds(), "End1");
    });
}

void tellStory() {
    CoreFunc::LockScreenByTag(kStoryLock);
    Sound::Shared()->playSoundEffect("_dahai.mp3");
    screen::playAndRemove(addStoryPart("Story_0"), "1", [] {
        const WeakPtr<Node> part = addStoryPart("Story_0_1");
        screen::play(part, "1", [part] { leaveStory(part); });
    });
}

void onCovered() {
    MMainUsedScene* scene = TzSceneMng::getInstance()->getUIScene();
    if (!scene)
        return;
    scene->openHomeLayerConfig();
    const bool isNewPlayer = MPlayerData::getInstance()->getLastLevel() == 0;
    if (isNewPlayer && screen::isStoryMode())
        tellStory();
    else if (isNewPlayer)
        MainLayer::toOneLevel();

    TzSceneMng::getInstance()->coverOutgoingScene();
    Node* clouds = screen::effect("OpenDance");
    cover(screen::comingScene(), clouds, kCloudsZ);
    screen::playAndRemove(clouds, "out", [] { screen::showInterstitial("Before"); });
}

} // namespace

void startTitleTransition(Node* scene) {
    QCoreLayer* clouds = screen::trailEffect("OpenDance");
    if (auto* sparks = clouds->getSbxVarByName<ParticleSystem>("quad"))
        clouds->setCallFuncCallback(whileAlive(sparks, [sparks](Node*, int) { sparks->stopSystem(); }));
    cover(scene, clouds, kCloudsZ);
    screen::playAndRemove(clouds, "in", onCovered);
}
