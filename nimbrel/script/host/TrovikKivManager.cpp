/*
 * Runs the scripts of one scene file. A click, message or call is looked up in the trigger table,
 * and its tree is created, queued in `_pending` and given its first tick at once. A timer on the
 * file's root then drives `update`, which ticks the trees in `_running`, takes in the queued ones
 * and stops those in `_ended`. Trees that end are moved, not destroyed, because their own tick may
 * still be on the stack. The root must be set and the sub-files embedded before
 * `parseTreeMapAndStartUpdate`, which uses both.
 */
#include "nimbrel/script/host/TrovikKivManager.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/input/EventDispatcher.h"
#include "engine/ui/Control.h"
#include "nimbrel/script/agent/Catalogue.h"
#include "nimbrel/script/agent/KivBehaviacTree.h"
#include "nimbrel/script/host/BTManger.h"
#include "nimbrel/script/host/NotifyDevelopmentDelegate.h"
#include "nimbrel/script/host/ScriptObserver.h"
#include "nimbrel/timeline/KIVAnimationManager.h"

using namespace engine;
using kiv::KivBehaviacTree;

namespace nimbrel {
namespace {

constexpr float kTickInterval = 0.016f;
/// Trees that start more than end would fill the memory.
constexpr std::size_t kMostTrees = 1000;
constexpr const char* kTimerKey = "__rsm_trovikSceneManger__sys";
constexpr const char* kMessageEvent = "__rsm_trovikKivManager__event__sys";
constexpr const char* kMessageParameter = "消息参数";

} // namespace

// Compares the length of the number first and then its digits, so "a::9" comes before "b::10". The
// whole name breaks ties. Without a colon `rfind` gives `npos`, which plus one wraps to 0, so the
// full name is taken.
bool TrovikKivManager::ByNumber::operator()(Text a, Text b) const {
    const auto order = [](Text name) {
        const std::string_view number = std::string_view(name).substr(name.rfind(':') + 1);
        return std::tuple(number.size(), number, std::string_view(name));
    };
    return order(a) < order(b);
}

TrovikKivManager::TrovikKivManager() {
    // Brings the reader of tree files, also for a program that shows scenes without starting the game.
    BTManger::getInstance();
}

TrovikKivManager::~TrovikKivManager() {
    EventDispatcher::getInstance()->removeListener(_messageListener);
}

void TrovikKivManager::setKIVAnimationManager(KIVAnimationManager* player) {
    _player = player;
}

void TrovikKivManager::setRootNode(Node* root) {
    _root = root;
}

void TrovikKivManager::setScriptObserver(ScriptObserver* observer) {
    _observer = observer;
}

void TrovikKivManager::setNotifyDevelopmentDelegate4AllChildren(NotifyDevelopmentDelegate* delegate) {
    _delegate = delegate;
    for (const auto& [path, subHost] : _subHosts)
        subHost->setNotifyDevelopmentDelegate4AllChildren(delegate);
}

// Registers this file with the hosts that the parent lists at this moment, so the parent must be
// embedded before its own sub-files are. With "inner" in "outer" in a main file, main learns
// "outer::inner" and outer, if it hears embedded files, learns "inner".
void TrovikKivManager::embedIn(TrovikKivManager& parent, Text name) {
    for (const auto& [parentPath, ancestor] : parent._ancestors) {
        const std::string path = ancestor == &parent ? name : parentPath + "::" + name;
        ancestor->onAssignKIVTrovikKivManagerTrovikPath(path, this);
        _ancestors.push_back({path, ancestor});
    }
}

void TrovikKivManager::onAssignKIVTrovikKivManagerTrovikName(Text key, Node* node) {
    onResolveKIVControlTrovik(key, node);
    _nodes[key] = node;
}

void TrovikKivManager::onResolveKIVControlTrovik(Text key, Node* node) {
    if (auto* button = dynamic_cast<Control*>(node)) {
        button->removeTarget(this);
        button->addTarget(this, [this, key](Ref*, ControlEvent) { onButtonClick(key); });
    }
}

void TrovikKivManager::parseTreeMapAndStartUpdate() {
    for (const auto& [path, subHost] : _subHosts)
        _nodes[path] = subHost->getRootNode();

    // A file whose root is an embedded file shares that root with the other file's host.
    std::string key = kTimerKey;
    while (_root->isScheduled(key))
        key += '+';
    _root->schedule([self = RefPtr(this)](float dt) { self->update(dt); }, Timing::every(kTickInterval), key);

    const auto onMessage = [this](const CustomEvent& event) {
        if (event.userData)
            runBehaviacWhitMsg(*static_cast<const ValueMap*>(event.userData));
    };
    const auto listener = makeRef<CustomListener>(kMessageEvent, whileAlive(this, onMessage));
    _root->addListener(listener);
    _messageListener = listener;
}

RefPtr<KivBehaviacTree> TrovikKivManager::createBehaviacTree(Text file, const TreeParameters& parameters) {
    if (!_root || isCrowded(file))
        return nullptr;
    const std::string name = file + "::" + std::to_string(getTreeIndex());
    const std::string path = treePathOf(file);
    const RefPtr<behaviac::Agent> created = behaviac::Agent::Create(kiv::kAgentType);
    if (!created || !created->btload(path))
        return nullptr;

    RefPtr agent = static_cast<KivBehaviacTree*>(created.get());
    agent->btsetcurrent(path);
    agent->attach(this, name, _observer, parameters);
    addBehaviacTree(agent, name);
    return agent;
}

// Ended trees that wait to be let go are not counted. The flag stays set, so repeated refusals do
// not flood the log.
bool TrovikKivManager::isCrowded(Text file) {
    const bool crowded = _running.size() + _pending.size() >= kMostTrees || behaviac::KeptText::areFarTooMany();
    if (crowded && !std::exchange(_hasReportedCrowd, true))
        log::error("The tree %s is not started: %zu others are running in its scene, or their arguments take too much",
                   file.c_str(), kMostTrees);
    return crowded;
}

void TrovikKivManager::addBehaviacTree(KivBehaviacTree* agent, Text name) {
    _pending[name] = agent;
}

// Tries the name as it stands first: if there is no "walk.xml", "walk" becomes the tree folder, a
// slash and "walk". Later calls take the stored answer without looking again, even if the file was
// in neither place.
std::string TrovikKivManager::treePathOf(Text file) {
    const auto [entry, isNew] = _treePaths.try_emplace(file, file);
    if (isNew && !FileUtils::getInstance()->fileExists(file + ".xml"))
        entry->second = std::string(kiv::kTreeFolder) + "/" + file;
    return entry->second;
}

std::string TrovikKivManager::runBehaviacTree(Text file, const TreeParameters& parameters) {
    const RefPtr<KivBehaviacTree> agent = createBehaviacTree(file, parameters);
    if (!agent)
        return {};
    // The local reference keeps the agent alive should its first tick end or stop the tree; the
    // name is returned in that case too.
    agent->runBehaviacTree();
    return agent->getName();
}

// The pointer leads into `_triggers`, so it must not be kept beyond a `setTriggers`.
const std::string* TrovikKivManager::findTree(Text kind, Text key) const {
    const auto trees = _triggers.find(kind);
    if (trees == _triggers.end())
        return nullptr;
    const auto tree = trees->second.find(key);
    return tree == trees->second.end() ? nullptr : &tree->second;
}

std::string TrovikKivManager::runTrigger(Text kind, Text key, const TreeParameters& parameters) {
    const std::string* file = findTree(kind, key);
    return file ? runBehaviacTree(*file, parameters) : "";
}

void TrovikKivManager::runBehaviacWhitButtonClick(Text key) {
    runTrigger("btn", key, {});
}

void TrovikKivManager::runBehaviacWhitMsg(const ValueMap& message) {
    const std::string value = valueAt(message, "messageValue").asString();
    runTrigger("msg", valueAt(message, "messageKey").asString(), {.strings = {{kMessageParameter, value}}});
}

std::string TrovikKivManager::runBehaviacWhitFunName(Text name, const BoolParameters& bools,
                                                     const StringParameters& strings) {
    return runTrigger("func", name, {bools, strings});
}

void TrovikKivManager::messageSend(Text key, Text value) {
    ValueMap message{{"messageKey", key}, {"messageValue", value}};
    EventDispatcher::getInstance()->dispatchCustomEvent(kMessageEvent, &message);
}

/// The button holds this host meanwhile.
void TrovikKivManager::onButtonClick(Text key) {
    // The file's own trigger runs first, then those of the hosts round it: for "ok" in
    // "outer::inner", main looks up "outer::inner::ok" and outer "inner::ok". A tree started on
    // the way may remove a host, hence the check inside the loop.
    runBehaviacWhitButtonClick(key);
    for (const auto& [path, ancestor] : _ancestors) {
        if (ancestor)
            ancestor->onClickSubKivButton(path, key);
    }
}

void TrovikKivManager::update(float) {
    const RefPtr<TrovikKivManager> self = this;
    // A tick can end or remove trees and so change `_running`; the copy keeps the loop valid and
    // its agents alive. `self` does the same for the host when a tick removes the scene.
    std::vector<RefPtr<KivBehaviacTree>> agents;
    agents.reserve(_running.size());
    for (const auto& [name, agent] : _running)
        agents.push_back(agent);
    for (KivBehaviacTree* agent : agents)
        agent->update();

    // Taken in only after the ticks, so a tree started since the last update, which may have had
    // its first tick already, gets the next one in the following update.
    _running.merge(_pending);
    // `_ended` is emptied before the loop, so a `stop` that calls back into the host cannot
    // disturb the iteration.
    for (const auto& [name, agent] : std::exchange(_ended, {}))
        agent->stop();
}

void TrovikKivManager::onTreeRunEnd(behaviac::EBTStatus, Text agentName) {
    // Moves the map entry itself, so the agent keeps an owner while its last tick runs. Inserting
    // the empty handle from the map that lacks the name does nothing.
    for (Agents* agents : {&_running, &_pending})
        _ended.insert(agents->extract(agentName));
}

void TrovikKivManager::updateTreeWithName(Text agentName) {
    if (const auto found = _running.find(agentName); found != _running.end())
        found->second->updateBySubTree();
}

void TrovikKivManager::removeBehaviacTree(Text agentName) {
    // The extracted entry holds the agent until `stop` has returned; an unknown name gives an
    // empty one, and nothing happens.
    if (const auto entry = _running.extract(agentName))
        entry.mapped()->stop();
}

void TrovikKivManager::stopAllBehaviacTree() {
    const RefPtr<TrovikKivManager> self = this;
    for (Agents* agents : {&_running, &_pending, &_ended}) {
        for (const auto& [name, agent] : std::exchange(*agents, {}))
            agent->stop();
    }

    stopTimeLine();
    // `_subHosts` holds files of any depth, so no recursion is needed. Only the timelines of the
    // sub-files stop here; their trees go on.
    for (const auto& [path, subHost] : _subHosts)
        subHost->stopTimeLine();
}

} // namespace nimbrel
