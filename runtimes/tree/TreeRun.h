#pragma once

#include "engine/base/Ref.h"
#include "runtimes/tree/format/Tree.h"

namespace behaviac {

/// How far one agent has come in one tree.
class TreeRun : public engine::Ref {
public:
    /// Of all loops together in one tick, beside the first of each: an endless one goes on in the next tick.
    static constexpr int kMostPasses = 500;

    TreeRun(std::shared_ptr<const Tree> tree, Agent& agent);

    /// Goes on at the nodes that were running; a tree that has ended starts anew. A tick from inside a tick of the
    /// same run does nothing and answers `BT_RUNNING`: the node that caused it must not run a second time.
    EBTStatus tick();
    /// The tick that is under way calls nothing more and answers `BT_INVALID`.
    void abandon() { _abandoned = true; }

    const std::shared_ptr<const Tree>& getTree() const { return _tree; }

private:
    struct State {
        /// The child that is running, or the passes done.
        int progress = 0;
        /// Kept for the children of `All`.
        EBTStatus outcome = BT_RUNNING;
    };

    EBTStatus run(const Tree::Node& node);
    EBTStatus runInTurn(const Tree::Node& node, EBTStatus goesOn);
    EBTStatus runSideBySide(const Tree::Node& node);
    EBTStatus runLoop(const Tree::Node& node);
    EBTStatus runNot(const Tree::Node& node);
    EBTStatus runDo(const Tree::Node& node);
    EBTStatus runCheck(const Tree::Node& node);
    EBTStatus runSet(const Tree::Node& node);
    Value evaluate(const Tree::Operand& operand);
    Value call(const Tree::Operand& operand);

    std::shared_ptr<const Tree> _tree;
    Agent& _agent;
    std::vector<State> _states;
    int _passesLeft = 0;
    bool _ticking = false;
    bool _abandoned = false;
};

} // namespace behaviac
