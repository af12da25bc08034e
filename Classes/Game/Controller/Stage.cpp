/*
 * Finds the parts of the running game screen and its measures. Each call asks the scene manager
 * anew and nothing is cached, so the answers follow a change of scene, and callers have to check
 * the pointers for null.
 */
#include "Classes/Game/Controller/Stage.h"

#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"

using namespace engine;

namespace stage {

namespace {

// Takes the getter as a member pointer, so that the null check for a missing scene is written
// once.
template <class Part>
Part* partOfScene(Part* (MNorGameScene::*getter)() const) {
    const MNorGameScene* gameScene = scene();
    return gameScene ? (gameScene->*getter)() : nullptr;
}

} // namespace

MNorGameScene* scene() {
    return TzSceneMng::getInstance()->getGameScene();
}

MGameLayer* gameLayer() {
    return partOfScene(&MNorGameScene::getMGameLayer);
}

MGameTopBar* topBar() {
    return partOfScene(&MNorGameScene::getMGameTopBar);
}

MEFXShootingRole* role() {
    return partOfScene(&MNorGameScene::getMEFXShootingRole);
}

MShooterLayer* launcher() {
    return partOfScene(&MNorGameScene::getShootLayer);
}

BuddyLayer* buddyLayer() {
    return partOfScene(&MNorGameScene::getBuddyLayer);
}

Size size() {
    return scene() ? scene()->getAfterSmartScaleContentSize() : screen::windowSize();
}

float playTop() {
    return size().height * kPlayShareOfHeight;
}

Vec2 stepLabelPosition() {
    const Node* label = role() ? role()->getLbStepNum() : nullptr;
    if (!label || !label->getParent())
        return {};
    // The position is relative to the label's parent, so the parent converts it to world space
    // first.
    return CoreFunc::ConvertToSmartScaleSpace(label->getParent()->convertToWorldSpace(role()->getLbStepNumPosition()));
}

} // namespace stage
