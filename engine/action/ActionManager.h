#pragma once

#include "engine/action/Action.h"

#include <vector>

namespace engine {

/// Steps the running actions of all nodes on stage, in the order in which they were started. Nodes own their actions
/// and are the way to start and stop them.
class ActionManager {
public:
    static ActionManager* getInstance();

    void update(float dt);

private:
    friend class Node;

    /// Stale once the action's own run number differs.
    struct Run {
        RefPtr<Action> action;
        uint64_t number;
    };

    void start(Action* action, Node* node);
    static void stop(Action* action, const Node* node);
    /// For a dying node, which its actions must not touch any more.
    static void abandonAll(Node& node);

    std::vector<Run> _runs;
    uint64_t _started = 0;
};

} // namespace engine
