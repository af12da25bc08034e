#include "runtimes/tree/TreeRun.h"

namespace behaviac {
namespace {

EBTStatus statusOf(bool holds) {
    return holds ? BT_SUCCESS : BT_FAILURE;
}

bool compare(const Value& left, Tree::Comparison comparison, const Value& right) {
    using enum Tree::Comparison;
    switch (comparison) {
    case Equal: return left == right;
    case NotEqual: return left != right;
    case Less: return left < right;
    case LessOrEqual: return left <= right;
    case Greater: return left > right;
    default: return left >= right;
    }
}

} // namespace

TreeRun::TreeRun(std::shared_ptr<const Tree> tree, Agent& agent)
    : _tree(std::move(tree)), _agent(agent), _states(_tree->nodeCount) {}

EBTStatus TreeRun::tick() {
    if (std::exchange(_ticking, true))
        return BT_RUNNING;
    _passesLeft = kMostPasses;
    const EBTStatus status = run(_tree->root);
    _ticking = false;
    return _abandoned ? BT_INVALID : status;
}

EBTStatus TreeRun::run(const Tree::Node& node) {
    using enum Tree::Kind;
    if (_abandoned)
        return BT_INVALID;
    switch (node.kind) {
    case Sequence: return runInTurn(node, BT_SUCCESS);
    case Select: return runInTurn(node, BT_FAILURE);
    case All: return runSideBySide(node);
    case Loop: return runLoop(node);
    case Not: return runNot(node);
    case Do: return runDo(node);
    case Check: return runCheck(node);
    default: return runSet(node);
    }
}

EBTStatus TreeRun::runInTurn(const Tree::Node& node, EBTStatus goesOn) {
    int& next = _states[node.index].progress;
    EBTStatus status = goesOn;
    for (; status == goesOn && next < std::ssize(node.children); ++next) {
        status = run(node.children[next]);
        if (status == BT_RUNNING)
            return status;
    }
    next = 0;
    return status;
}

EBTStatus TreeRun::runSideBySide(const Tree::Node& node) {
    bool running = false;
    for (const Tree::Node& child : node.children) {
        EBTStatus& outcome = _states[child.index].outcome;
        if (outcome == BT_RUNNING)
            outcome = run(child);
        running |= outcome == BT_RUNNING;
    }
    if (running)
        return BT_RUNNING;

    bool succeeded = true;
    for (const Tree::Node& child : node.children)
        succeeded &= std::exchange(_states[child.index].outcome, BT_RUNNING) == BT_SUCCESS;
    return statusOf(succeeded);
}

EBTStatus TreeRun::runLoop(const Tree::Node& node) {
    int& done = _states[node.index].progress;
    EBTStatus status = BT_SUCCESS;
    for (bool isFirst = true; status == BT_SUCCESS && done != node.times; isFirst = false) {
        status = isFirst || _passesLeft-- > 0 ? run(node.children[0]) : BT_RUNNING;
        if (status == BT_RUNNING)
            return status;
        if (node.times != Tree::Node::kForever)
            ++done;
    }
    done = 0;
    return status;
}

EBTStatus TreeRun::runNot(const Tree::Node& node) {
    const EBTStatus status = run(node.children[0]);
    return status == BT_RUNNING ? status : statusOf(status == BT_FAILURE);
}

EBTStatus TreeRun::runDo(const Tree::Node& node) {
    const Value result = call(node.operands[0]);
    if (const auto* status = std::get_if<EBTStatus>(&result))
        return *status;
    const bool* holds = std::get_if<bool>(&result);
    return holds ? statusOf(*holds) : node.result;
}

EBTStatus TreeRun::runCheck(const Tree::Node& node) {
    const Value left = evaluate(node.operands[0]);
    return statusOf(compare(left, node.comparison, evaluate(node.operands[1])));
}

EBTStatus TreeRun::runSet(const Tree::Node& node) {
    Value value = evaluate(node.operands[1]);
    if (!_abandoned)
        node.operands[0].property->set(_agent, std::move(value));
    return BT_SUCCESS;
}

Value TreeRun::evaluate(const Tree::Operand& operand) {
    if (operand.isConstant())
        return operand.constant;
    Value value = operand.method ? call(operand) : operand.property->get(_agent);
    if (const float* number = std::get_if<float>(&value); number && operand.type == Type::Int)
        return truncated<int>(*number);
    if (const int* integer = std::get_if<int>(&value); integer && operand.type == Type::Float)
        return static_cast<float>(*integer);
    return value;
}

Value TreeRun::call(const Tree::Operand& operand) {
    std::vector<Value> values;
    values.reserve(operand.arguments.size());
    for (const Tree::Operand& argument : operand.arguments)
        values.push_back(evaluate(argument));
    if (_abandoned)
        return {};
    return operand.method->body(_agent, values.empty() ? operand.constantArguments : values);
}

} // namespace behaviac
