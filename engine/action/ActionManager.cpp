#include "engine/action/ActionManager.h"

#include "engine/scene/Node.h"

namespace engine {

ActionManager* ActionManager::getInstance() {
    static auto* instance = new ActionManager;
    return instance;
}

void ActionManager::start(Action* action, Node* node) {
    const RefPtr<Action> held = action;
    stop(action, action->_runner);
    action->_runner = node;
    action->_run = ++_started;
    node->_actions.push_back(held);
    _runs.push_back({held, action->_run});
    action->startWithTarget(node);
}

void ActionManager::stop(Action* action, const Node* node) {
    if (!node || action->_runner != node)
        return;
    const RefPtr<Action> held = action;
    std::erase(std::exchange(action->_runner, nullptr)->_actions, action);
    action->_run = 0;
    action->stop();
}

void ActionManager::abandonAll(Node& node) {
    for (Action* action : std::exchange(node._actions, {})) {
        action->_runner = action->_target = nullptr;
        action->_run = 0;
    }
}

void ActionManager::update(float dt) {
    // What is started meanwhile lies beyond the count and takes its first step in the next frame.
    for (size_t i = 0, count = _runs.size(); i < count; ++i) {
        Action* action = _runs[i].action;
        const uint64_t number = _runs[i].number;
        if (action->_run != number || !action->_runner->isRunning())
            continue;
        const RefPtr<Node> node = action->_runner;
        action->step(dt);
        if (action->_run == number && action->isDone())
            stop(action, node);
    }

    // What an action captured may start or stop others as it dies, so actions go before the list is compacted.
    for (size_t i = 0; i < _runs.size(); ++i)
        if (_runs[i].action->_run != _runs[i].number)
            std::exchange(_runs[i].action, nullptr);
    std::erase_if(_runs, [](const Run& run) { return !run.action; });
}

} // namespace engine
