/*
 * Holds what the player knows of each node: the properties animated in each sequence and the base
 * values to fall back to. Records sit in _nodes, and _nodeIndex gives a node's position there;
 * findEntry reads a record and entryOf makes one when needed. Positions stay good because records
 * are emptied, not erased, until forgetScene clears both containers. Sprite frames of base values
 * are stored with their names, so that they can be looked up again later.
 */
#include "engine/render/SpriteFrame.h"
#include "engine/scene/Node.h"
#include "nimbrel/reader/SpriteFrameLookup.h"
#include "nimbrel/timeline/KIVAnimationManager.h"

#include <utility>

using namespace engine;

namespace nimbrel {

const KIVAnimationManager::AnimatedNode* KIVAnimationManager::findEntry(const Node* node) const {
    const auto found = _nodeIndex.find(node);
    // A new node may have the address of a dead one.
    return found != _nodeIndex.end() && _nodes[found->second].node ? &_nodes[found->second] : nullptr;
}

KIVAnimationManager::AnimatedNode& KIVAnimationManager::entryOf(Node* node) {
    // A stale index is overwritten here, while the dead node's record stays behind as an unused
    // slot. With three records in the list, the new one gets index 3, taken before the push.
    if (!findEntry(node)) {
        _nodeIndex[node] = _nodes.size();
        _nodes.push_back({node});
    }
    return _nodes[_nodeIndex[node]];
}

const KIVAnimationManager::BaseValue* KIVAnimationManager::findBaseValue(const Node* node,
                                                                         const std::string& name) const {
    const AnimatedNode* entry = findEntry(node);
    if (!entry)
        return nullptr;
    const auto found = entry->baseValues.find(name);
    return found == entry->baseValues.end() ? nullptr : &found->second;
}

void KIVAnimationManager::forgetScene() {
    _rootNode = nullptr;
    _sequences.clear();
    // These two must be cleared together: an index left behind would point past the end of the
    // emptied list.
    _nodes.clear();
    _nodeIndex.clear();
    _displayFrameKeyframes.clear();
    _documentCallbacks = {};
}

void KIVAnimationManager::addNode(Node* node, PropertiesBySequence properties) {
    entryOf(node).sequences = std::move(properties);
}

std::vector<Node*> KIVAnimationManager::getAnimatedNodes() const {
    std::vector<Node*> nodes;
    for (const AnimatedNode& entry : _nodes) {
        if (entry.node && !entry.sequences.empty())
            nodes.push_back(entry.node);
    }
    return nodes;
}

const KIVAnimationManager::PropertiesBySequence* KIVAnimationManager::getNodeSequences(const Node* node) const {
    const AnimatedNode* entry = findEntry(node);
    return entry ? &entry->sequences : nullptr;
}

void KIVAnimationManager::setBaseValue(Value value, Node* node, const std::string& name) {
    entryOf(node).baseValues[name].value = std::move(value);
}

const Value& KIVAnimationManager::getBaseValue(const Node* node, const std::string& name) const {
    // The result is a reference, so a missing base value needs something to refer to that outlives
    // the call.
    static const Value none;
    const BaseValue* base = findBaseValue(node, name);
    return base ? base->value : none;
}

void KIVAnimationManager::setObject(Ref* object, Node* node, const std::string& name) {
    entryOf(node).baseValues[name].object = object;
}

Ref* KIVAnimationManager::getObject(const Node* node, const std::string& name) const {
    const BaseValue* base = findBaseValue(node, name);
    return base ? base->object.get() : nullptr;
}

void KIVAnimationManager::moveAnimationsFromNode(Node* from, Node* to) {
    if (from == to || !findEntry(from))
        return;
    // The empty record left in place has no node, so findEntry no longer knows `from` after this.
    AnimatedNode moved = std::exchange(entryOf(from), {});
    AnimatedNode& entry = entryOf(to);
    // Each map is replaced whole or not at all. If `from` brings only a "position" base value, a
    // "scale" one stored for `to` goes away, while the sequences of `to` stay when `from` has
    // none.
    if (!moved.sequences.empty())
        entry.sequences = std::move(moved.sequences);
    if (!moved.baseValues.empty())
        entry.baseValues = std::move(moved.baseValues);
}

void KIVAnimationManager::setReaderPlist(const std::set<std::string>& sheetNames,
                                         const std::set<std::string>& secondSet) {
    _sheetNames = sheetNames;
    _secondSheetNames = secondSet;
}

void KIVAnimationManager::addSpriteFrameForNode(Node* node, const std::string& name, const std::string& frameName,
                                                const std::string& sheetName) {
    BaseValue& base = entryOf(node).baseValues[name];
    base.frameName = frameName;
    base.sheetName = sheetName;
}

SpriteFrame* KIVAnimationManager::getSpriteFrameByName(const std::string& frameName, const std::string& sheetName,
                                                       bool useDefault) const {
    // The set starts empty on each call, so nothing is carried over from one lookup to the next.
    std::set<std::string> loadedSheets;
    return SpriteFrameLookup{_rootPath, _sheetNames, loadedSheets}.find(frameName, sheetName, useDefault);
}

void KIVAnimationManager::resetSpriteFrameOfAllChildrenAnimtion() {
    for (KIVKeyframe* keyframe : _displayFrameKeyframes) {
        const Value& names = keyframe->getValue();
        keyframe->setObject(getSpriteFrameByName(names[1].asString(), names[0].asString(), true));
    }
    for (AnimatedNode& entry : _nodes) {
        for (auto& [name, base] : entry.baseValues) {
            if (base.frameName.empty())
                continue;
            // When nothing is found, the base value keeps the frame it had.
            if (SpriteFrame* frame = getSpriteFrameByName(base.frameName, base.sheetName, true))
                base.object = frame;
        }
    }
}

} // namespace nimbrel
