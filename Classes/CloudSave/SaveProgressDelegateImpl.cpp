#include "Classes/CloudSave/SaveProgressDelegateImpl.h"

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
    if (!scene->getChildByTag(kTopTag))
        scene->addChild(Node::create(), kTopZ, kTopTag);
    return scene->getChildByTag(kTopTag);
}
