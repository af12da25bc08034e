/*
 * Builds the nodes of one file by recursion over its messages. For each message a loader is found
 * by class name, creates the node and parses its properties; then the node is named, offered to
 * the assigners, given its children and reported as loaded. An embedded file is first parsed into
 * a placeholder, and its root takes over from there. The file's first node becomes the root of the
 * timeline player before its properties are parsed.
 */
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/draw/ParticleEmitter.h"
#include "nimbrel/reader/KIVBatchNode.h"
#include "nimbrel/reader/KIVFile.h"
#include "nimbrel/reader/KIVReader.h"
#include "nimbrel/reader/SceneBudget.h"
#include "nimbrel/reader/SceneError.h"
#include "nimbrel/schema/nimbrel_info.pb.h"

using namespace engine;

namespace nimbrel {

Node* KIVReader::readNodeGraph(Node* parent, const NimbrelInfo::Node& message) {
    // The children overwrite this and it is not put back, so whatever asks for the current node,
    // such as getScriptName, has to run before the loop over them.
    _currentNode = &message;
    const SceneBudget::Level level(*_budget);
    checkBudget();
    const std::string& className = readCachedString(message.classname());
    const auto targetType = static_cast<TargetType>(message.targettype());
    const std::string memberName = targetType == TargetType::None ? "" : readCachedString(message.membervariablename());

    NodeLoader* loader = findLoader(message);
    Node* node = loader ? loader->loadNode(parent, *this) : nullptr;
    // A child without a loader is left out with its whole subtree, and the read goes on. For a
    // file's root, the null becomes the result of the file.
    if (!node) {
        log::warn("%s没有找到Node解析器【%s】", describeNode(memberName).c_str(), className.c_str());
        return nullptr;
    }
    node->setName(className);
    setRootNodeForOrtherManger(node);
    readAnimatedProperties(node, message);
    const ValueMap customProperties = loader->parseProperties(node, parent, *this, message);

    auto* placeholder = dynamic_cast<KIVFile*>(node);
    if (placeholder)
        node = takeEmbeddedRoot(*placeholder, memberName);
    // Without a member name here, an embedded root keeps the name that its own file gave it.
    if (!memberName.empty())
        node->setName(memberName);
    if (const auto* emitter = dynamic_cast<ParticleEmitter*>(node))
        _budget->takeParticles(emitter->getTotalParticles());
    enableCascading(node);
    assignTrovikName(message, node);
    assignKIVMemberVariable(targetType, memberName, className, node);
    assignCustomProperties(node, customProperties);

    // For A with a child B the order is: assign A, assign B, B loaded, A loaded. A listener thus
    // finds the node's subtree complete, but the node is not yet added to its parent here.
    for (const NimbrelInfo::Node& childMessage : message.children()) {
        if (Node* child = readNodeGraph(node, childMessage))
            node->addChild(child);
    }
    // An embedded root was reported by the reader of its own file.
    if (!placeholder)
        notifyLoaded(node, loader);
    return node;
}

NodeLoader* KIVReader::findLoader(const NimbrelInfo::Node& message) const {
    // The fallback's string is read only when the class itself has no loader.
    for (const int name : {message.classname(), message.fallbackclassname()}) {
        if (NodeLoader* loader = _library->getNodeLoader(readCachedString(name)))
            return loader;
    }
    return _unknownClassLoader;
}

std::string KIVReader::describeNode(const std::string& memberName) const {
    return format("文件【%s】节点名字【%s】trovikName【%s】", _animationManager->getKIVFileName().c_str(),
                  memberName.c_str(), getScriptName().c_str());
}

void KIVReader::setRootNodeForOrtherManger(Node* node) {
    if (_animationManager->getRootNode())
        return;
    if (_batch) {
        KIVBatchNode* batch = KIVBatchNode::create();
        batch->setRootNode(node, _animationManager);
        batch->setBatchPlistSpriteNames(_frameNames);
        node->setBatchNode(batch);
    }
    _animationManager->setRootNode(node);
    registerScriptHost(node);
}

Node* KIVReader::takeEmbeddedRoot(KIVFile& placeholder, const std::string& memberName) {
    Node* embedded = placeholder.getKIVFileNode();
    if (!embedded) {
        const std::string reason = describeNode(memberName) + "加载失败了 " + _lastSubFile;
        // A missing file counts as damage of the file that names it. If the embedded file merely
        // lacks a loader, it goes to the head of the list, as in {item, main}, so that it is the
        // first to give way, and only for this read.
        if (!_lastSubFileLacksLoader)
            fail(reason);
        std::vector<std::string> files = filesRound();
        files.insert(files.begin(), _lastSubFile);
        throw SceneError(describePlace(reason), std::move(files), false);
    }

    // The embedding file's placement was parsed into the placeholder and wins over what the
    // embedded root brought along. The timelines were read for the placeholder too, so they have
    // to move with it.
    embedded->setPosition(placeholder.getPosition());
    embedded->setRotation(placeholder.getRotation());
    embedded->setScaleX(placeholder.getScaleX());
    embedded->setScaleY(placeholder.getScaleY());
    embedded->setTag(placeholder.getTag());
    embedded->setVisible(placeholder.isVisible());
    _animationManager->moveAnimationsFromNode(&placeholder, embedded);
    if (_animationManager->getRootNode() == &placeholder)
        _animationManager->setRootNode(embedded);
    placeholder.setKIVFileNode(nullptr);
    return embedded;
}

// The target is asked before the reader's assigner, and the first to take the node ends the
// search. Without a target neither is asked.
void KIVReader::assignKIVMemberVariable(TargetType targetType, const std::string& memberName,
                                        const std::string& className, Node* node) {
    Ref* target = getTarget(targetType);
    if (!target)
        return;
    for (KIVMemberVariableAssigner* assigner : {dynamic_cast<KIVMemberVariableAssigner*>(target), _assigner}) {
        if (!assigner)
            continue;
        const bool taken = assigner->onAssignKIVMemberVariable(target, memberName, node);
        assigner->onAssignKIVMemberVariableWithClass(target, memberName, node, className);
        if (taken)
            return;
    }
}

void KIVReader::assignCustomProperties(Node* node, const ValueMap& properties) {
    for (const auto& [name, value] : properties) {
        auto* own = dynamic_cast<KIVMemberVariableAssigner*>(node);
        const bool taken = own && own->onAssignKIVCustomProperty(node, name, value);
        if (!taken && _assigner)
            _assigner->onAssignKIVCustomProperty(node, name, value);
    }
}

// A node that listens for itself keeps the event from the reader's listener.
void KIVReader::notifyLoaded(Node* node, NodeLoader* loader) {
    if (auto* own = dynamic_cast<NodeLoaderListener*>(node))
        own->onNodeLoaded(node, loader);
    else if (_listener)
        _listener->onNodeLoaded(node, loader);
}

} // namespace nimbrel
