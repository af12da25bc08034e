/*
 * Gives a scene file that is being read its script host. readFileNimbrel must run first: it makes
 * the host or leaves it null, and a file with _isTrovikNode set gets one, which registerScriptHost
 * and startScripts rely on without a null check. Nodes are then announced through
 * assignTrovikName, and startScripts hands over the root before a script file's trees are parsed.
 */
#include "nimbrel/reader/KIVReader.h"
#include "nimbrel/schema/nimbrel_info.pb.h"
#include "nimbrel/script/host/TrovikKivManager.h"

using namespace engine;

namespace nimbrel {
namespace {

// Inverts the map: a tree with its trigger becomes type, then name, leading to the tree. Trees
// that share type and name leave one entry.
TrovikKivManager::Triggers triggersOf(const NimbrelInfo::Trovik& scripts) {
    TrovikKivManager::Triggers triggers;
    for (const auto& [tree, trigger] : scripts.troviktrees())
        triggers[trigger.treetype()][trigger.treename()] = tree;
    return triggers;
}

TrovikKivManager::FunctionParameters functionParametersOf(const NimbrelInfo::Trovik& scripts) {
    TrovikKivManager::FunctionParameters parameters;
    for (const auto& [function, names] : scripts.funcparamindexs()) {
        parameters[function]["boolKeys"].assign(names.boolkeys().begin(), names.boolkeys().end());
        parameters[function]["stringKeys"].assign(names.stringkeys().begin(), names.stringkeys().end());
    }
    return parameters;
}

} // namespace

// A file without scripts gets a host too when scripts round it may want its nodes.
void KIVReader::readFileNimbrel(const NimbrelInfo::Trovik& scripts) {
    _isTrovikNode = scripts.istroviknode();
    _scriptHost = _isTrovikNode || !_scriptHosts->empty() ? makeRef<TrovikKivManager>() : nullptr;
    if (!_scriptHost)
        return;
    _scriptHost->setKIVAnimationManager(_animationManager);
    // The key is taken from the node the parent is reading now, so its _currentNode must still be
    // the one that embeds this file.
    if (_parent && _parent->_scriptHost)
        _scriptHost->embedIn(*_parent->_scriptHost, _parent->readCachedString(_parent->_currentNode->trovikkey()));
    if (_isTrovikNode) {
        _scriptHost->setTriggers(triggersOf(scripts));
        _scriptHost->setFunctionParameters(functionParametersOf(scripts));
    }
}

void KIVReader::registerScriptHost(Node* root) {
    if (!_isTrovikNode)
        return;
    _scriptHosts->try_emplace(root, _scriptHost);
    _scriptHost->hearEmbeddedFiles();
}

void KIVReader::assignTrovikName(const NimbrelInfo::Node& message, Node* node) {
    // The name only decides whether the node is announced; the host receives the key.
    if (_scriptHost && !readCachedString(message.trovikname()).empty())
        _scriptHost->onAssignKIVTrovikKivManagerTrovikName(readCachedString(message.trovikkey()), node);
}

// Only now is the root certain: the first node may have stood for an embedded file.
void KIVReader::startScripts(Node* root) {
    if (_scriptHost)
        _scriptHost->setRootNode(root);
    if (_isTrovikNode)
        _scriptHost->parseTreeMapAndStartUpdate();
}

} // namespace nimbrel
