#include "Classes/Scene/MNorUIScene.h"

#include "engine/scene/Director.h"

using namespace engine;

namespace {

bool areFractions(float x, float y) {
    return Rect(0, 0, 1, 1).contains({x, y});
}

/// False, with the node untouched, when it hangs nowhere.
bool anchorAt(Node* node, Vec2 anchor) {
    if (!node || !node->getParent())
        return false;
    node->setIgnoreAnchorPointForPosition(false);
    node->setAnchorPoint(anchor);
    return true;
}

} // namespace

MNorUIScene* MNorUIScene::create() {
    return engine::create<MNorUIScene>();
}

Node* MNorUIScene::getHighestNode() {
    return getChildren().empty() ? nullptr : getChildren().front().get();
}

void MNorUIScene::adjustTopNodePosition(Node* node, float offset) {
    if (anchorAt(node, {0.5f, 1}))
        node->setPositionY(Director::getInstance()->getWinSize().height - offset);
}

void MNorUIScene::adjustBottomNodePosition(Node* node, float y) {
    if (anchorAt(node, {0.5f, 0.5f}))
        node->setPositionY(y);
}

void MNorUIScene::adjustCenterNodePosition(Node* node, float fractionX, float fractionY) {
    const Size window = Director::getInstance()->getWinSize();
    if (areFractions(fractionX, fractionY) && anchorAt(node, {0.5f, 0.5f}))
        node->setPosition(window.width * fractionX, window.height * fractionY);
}

void MNorUIScene::addChildToCenter(Node* node, int z, float fractionX, float fractionY) {
    if (!node || node->getParent() || !areFractions(fractionX, fractionY))
        return;
    addChild(node, z);
    adjustCenterNodePosition(node, fractionX, fractionY);
}
