/*
 * Manages a node's life on and off the stage and passes its actions, timers and listeners to the
 * shared managers with the node as their target. Entering and leaving spread from parent to
 * children through followParent, which compares a node's own state with its parent's. Rarely used
 * fields live in extras that are allocated on demand, while reads without them fall back to shared
 * defaults.
 */
#include "engine/scene/Node.h"

#include "engine/action/ActionManager.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/NodeExtras.h"

#include <algorithm>

namespace engine {

Node::Node() = default;

Node::~Node() {
    ActionManager::abandonAll(*this);
    unscheduleAllCallbacks();
    removeAllListeners();
    // A child that others still hold outlives this node, so its parent pointer is cleared before
    // it could dangle.
    for (Node* child : _drawOrder)
        if (child)
            child->_parent = nullptr;
    // What dies with these may still ask this node for its name or children.
    _drawOrder.clear();
    // The exchange empties the member before the old children are released, so their destructors
    // find an empty list.
    std::exchange(_children, {});
    std::exchange(_extras, nullptr);
}

Node::Extras& Node::extras() {
    if (!_extras)
        _extras = std::make_unique<Extras>();
    return *_extras;
}

const Node::Extras& Node::extrasOrDefaults() const {
    static const auto* defaults = new Extras;
    return _extras ? *_extras : *defaults;
}

void Node::setName(std::string name) {
    extras().name = std::move(name);
}

const std::string& Node::getName() const {
    return extrasOrDefaults().name;
}

void Node::setUserObject(Ref* object) {
    if (object || _extras)
        extras().userObject = object;
}

Ref* Node::getUserObject() const {
    return extrasOrDefaults().userObject;
}

void Node::setUserData(void* data) {
    extras().userData = data;
}

void* Node::getUserData() const {
    return extrasOrDefaults().userData;
}

void Node::setBatchNode(Ref* batch) {
    // A null batch does not count as set, so a later call can still fill it.
    if (!getBatchNode())
        extras().batch = batch;
}

Ref* Node::getBatchNode() const {
    return extrasOrDefaults().batch;
}

void Node::onEnter() {
    // Children compare themselves with this value in followParent, so it is set before they are
    // told to follow.
    _running = true;
    // Tells followParent that an override has reached the base function.
    _changingStage = false;
    Scheduler::getInstance()->resumeTarget(this);
    forEachChild([](Node* child) { child->followParent(); });
}

void Node::onExit() {
    _running = false;
    _changingStage = false;
    Scheduler::getInstance()->pauseTarget(this);
    forEachChild([](Node* child) { child->followParent(); });
}

// An override may move or remove its node before it calls the base function. It is not called again meanwhile; the
// node catches up afterwards.
void Node::followParent() {
    const bool belongsOnStage = _parent && _parent->_running && !_leaving;
    if (_running == belongsOnStage || std::exchange(_changingStage, true))
        return;
    belongsOnStage ? onEnter() : onExit();
    const bool baseWasCalled = !std::exchange(_changingStage, false);
    // Say an onEnter override takes the node from its parent and then calls the base: _running is
    // true but the parent is gone, so this second pass calls onExit. If the base was not reached,
    // _running is unchanged and repeating could recurse without end.
    if (baseWasCalled)
        followParent();
}

void Node::cleanup() {
    stopAllActions();
    unscheduleAllCallbacks();
    removeAllListeners();
    forEachChild([](Node* child) { child->cleanup(); });
}

Action* Node::runAction(Action* action) {
    if (action)
        ActionManager::getInstance()->start(action, this);
    return action;
}

void Node::stopAction(Action* action) {
    if (action)
        ActionManager::stop(action, this);
}

void Node::stopAllActionsByTag(int tag) {
    // The copy holds its own references, so actions may leave _actions during the walk.
    for (Action* action : std::vector(_actions))
        if (action->getTag() == tag)
            stopAction(action);
}

void Node::stopAllActions() {
    if (_actions.empty())
        return;
    // An action may be all that holds this node.
    const RefPtr<Node> self = this;
    for (Action* action : std::vector(_actions))
        stopAction(action);
}

Action* Node::getActionByTag(int tag) const {
    const auto found = std::ranges::find(_actions, tag, &Action::getTag);
    // kNoTag finds nothing here, even if an action carries it.
    return tag != Action::kNoTag && found != _actions.end() ? found->get() : nullptr;
}

std::vector<Action*> Node::getActionsByTag(int tag) const {
    std::vector<Action*> tagged;
    std::ranges::copy_if(_actions, std::back_inserter(tagged), [=](Action* action) { return action->getTag() == tag; });
    return tagged;
}

int Node::getNumberOfRunningActions() const {
    return static_cast<int>(_actions.size());
}

void Node::scheduleUpdate(int priority) {
    // Off stage the update starts paused, and onEnter resumes it.
    Scheduler::getInstance()->scheduleUpdate(this, priority, !_running);
}

void Node::unscheduleUpdate() {
    Scheduler::getInstance()->unscheduleUpdate(this);
}

void Node::schedule(Scheduler::Callback callback, Timing timing, std::string key) {
    Scheduler::getInstance()->schedule(this, std::move(key), std::move(callback), timing, !_running);
}

void Node::scheduleOnce(Scheduler::Callback callback, float delay, std::string key) {
    schedule(std::move(callback), Timing::once(delay), std::move(key));
}

void Node::unscheduleAllCallbacks() {
    Scheduler::getInstance()->unscheduleAll(this);
}

void Node::addListener(EventListener* listener) {
    extras().hasListened = true;
    EventDispatcher::getInstance()->add(listener, this, 0);
}

void Node::removeAllListeners() {
    // The flag spares nodes that never listened a call to the dispatcher.
    if (_extras && std::exchange(_extras->hasListened, false))
        EventDispatcher::getInstance()->removeListenersOf(this);
}

} // namespace engine
