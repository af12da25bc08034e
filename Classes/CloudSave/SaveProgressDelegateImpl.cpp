/*
 * Answers the cloud save's questions from the player data and the level list, and gives its panels
 * a node high above the running scene.
 */
#include "Classes/CloudSave/SaveProgressDelegateImpl.h"

#include "Classes/Game/Home/Map/LevelLook.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"

using namespace engine;

int SaveProgressDelegateImpl::getMaxLevel() {
    return MPlayerData::getInstance()->getLastLevel();
}

Node* SaveProgressDelegateImpl::getTopNode() {
    constexpr int kTopTag = 10011;
    constexpr int kTopZ = 200001;
    Scene* scene = Director::getInstance()->getRunningScene();
    // The tag finds the node of an earlier call, so a scene gets one top node, and a new scene its
    // own.
    if (Node* top = scene->getChildByTag(kTopTag))
        return top;
    Node* top = Node::create();
    scene->addChild(top, kTopZ, kTopTag);
    return top;
}

bool SaveProgressDelegateImpl::hasWonLastLevel() {
    return !levelExists(getMaxLevel());
}

int SaveProgressDelegateImpl::getStars() {
    return MPlayerData::getInstance()->getTotalStarNum();
}
