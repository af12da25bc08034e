/*
 * Links baked nodes in two ways. A carrier updates and draws the nodes at its slots, whose own
 * drawing is switched off when they are attached. A follower asks its father for an attachment
 * point at the father's clock and shifts what it draws by that. Both links are weak, so a node
 * that is gone is passed over.
 */
#include "bake/node/KivBakeNode.h"
#include "engine/base/Log.h"

#include <algorithm>

using namespace engine;

void KivBakeNode::addAttachNodeBeforeSlot(const std::string& slotName, KivBakeNode* node) {
    if (!node || node == this)
        return;
    // A circle of nodes would make updating, drawing and `carries` itself recurse without end.
    if (node->carries(this))
        return log::error("A baked node at the slot %s would be drawn inside itself", slotName.c_str());
    node->_stopSelfDraw();
    if (WeakPtr<KivBakeNode>& attached = _attachedNodes[slotName]; !attached)
        attached = node;
    ++_attachedListChanges;
}

bool KivBakeNode::carries(const KivBakeNode* node) const {
    return std::ranges::any_of(_attachedNodes, [node](const auto& entry) {
        const KivBakeNode* attached = entry.second;
        return attached && (attached == node || attached->carries(node));
    });
}

void KivBakeNode::removeAttachNode(const std::string& slotName) {
    const auto entry = _attachedNodes.extract(slotName);
    if (!entry)
        return;
    // The node may be gone by now; one that still lives draws itself again.
    if (entry.mapped())
        entry.mapped()->_startSelfDraw();
    ++_attachedListChanges;
}

void KivBakeNode::removeAllAttachNode() {
    while (!_attachedNodes.empty())
        removeAttachNode(_attachedNodes.begin()->first);
}

void KivBakeNode::updateAttachedNodes(float dt, bool setPose) {
    const unsigned changes = _attachedListChanges;
    for (const auto& [slotName, attached] : _attachedNodes) {
        if (attached)
            attached->updateSelfFunc(dt, setPose);
        // Tested before the loop steps on, since a listener may have removed the entry it stands
        // at. The remaining nodes miss this pass.
        if (_attachedListChanges != changes)
            return;
    }
}

void KivBakeNode::drawAttachedNode(const std::string& slotName, Renderer& renderer, const Mat4& transform) {
    if (const auto found = _attachedNodes.find(slotName); found != _attachedNodes.end() && found->second)
        found->second->drawSelfFunc(renderer, transform);
}

void KivBakeNode::addFatherNodeBindMove(const std::string& boneName, KivBakeNode* father) {
    // This also clears the bone index and the searched model, so the next draw looks the bone up
    // anew.
    if (father && !boneName.empty())
        _father = {father, boneName};
}

template <class Key>
Vec2 KivBakeNode::pointAtClock(const Key& key) const {
    if (!_model)
        return {};
    if (_currentFrame <= 1)
        return _model->getABakeModePoint(key, 0);
    // Points count from 0 and frames from 1, so frame 4 lies between points 2 and 3. If x goes
    // from 10 to 18, a fraction of 0.25 gives 12.
    const Vec2 before = _model->getABakeModePoint(key, _currentFrame - 2);
    return before + (_model->getABakeModePoint(key, _currentFrame - 1) - before) * _frameFraction;
}

int KivBakeNode::getFatherBoneOffsetIndex(const std::string& name) const {
    return _model ? _model->getBoneAttachsSearchIndex(name) : -1;
}

Vec2 KivBakeNode::getFatherBoneOffset(const std::string& name) const {
    return pointAtClock(name);
}

Vec2 KivBakeNode::getFatherBoneOffsetByIndex(int index) const {
    return pointAtClock(index);
}

Vec2 KivBakeNode::followFather() {
    const KivBakeNode* father = _father.node;
    if (!father)
        return {};
    // An index holds for one model only, so it is looked up again once the father shows another.
    if (_father.searchedModel.get() != father->_model.get()) {
        _father.searchedModel = father->_model;
        _father.boneIndex = father->getFatherBoneOffsetIndex(_father.boneName);
    }
    // A fade has no list of points, and answers by name.
    return _displacement + (_father.boneIndex < 0 ? father->getFatherBoneOffset(_father.boneName)
                                                  : father->getFatherBoneOffsetByIndex(_father.boneIndex));
}
