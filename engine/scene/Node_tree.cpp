/*
 * Attaches and detaches children and keeps the order in which they are drawn. Owning references
 * sit in the ordinary or the protected list, while the draw order holds plain pointers to both
 * kinds and is sorted when needed. Removal leaves a null entry there, which sorting drops. Lookups
 * by tag or name go through the ordinary children.
 */
#include "engine/base/Log.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeExtras.h"

#include <algorithm>
#include <tuple>

namespace engine {
namespace {

// Counts from 1 across the nodes of all parents, so that 0 stays free for a node's own place in
// isDrawnAbove.
uint64_t nextArrival() {
    static uint64_t arrivals = 0;
    return ++arrivals;
}

} // namespace

void Node::addChild(Node* child) {
    addChild(child, child ? child->_localZ : 0);
}

void Node::addChild(Node* child, int localZ) {
    addChild(child, localZ, child ? child->_tag : kNoTag);
}

void Node::addChild(Node* child, int localZ, int tag) {
    // A child that already has a parent keeps its tag, since adopt is going to refuse it.
    if (child && !child->_parent)
        child->_tag = tag;
    adopt(child, localZ, _children);
}

void Node::addProtectedChild(Node* child, int localZ) {
    adopt(child, localZ, extras().protectedChildren);
}

void Node::adopt(Node* child, int localZ, std::vector<RefPtr<Node>>& list) {
    if (!child || child->_parent || child == this) {
        log::warn("Node \"%s\" cannot take %s as a child", getName().c_str(),
                  child ? "a node that already has a parent" : "null");
        return;
    }
    // Keeps the child alive to the end of the function, should following the parent lead to its
    // removal.
    const RefPtr<Node> held = child;
    list.push_back(held);
    // Appending keeps the order sorted unless the last entry is a gap or has a greater z. After z
    // values 0 and 5, another 5 needs no sort because it is the latest arrival, but a 3 does.
    _orderDirty |= !_drawOrder.empty() && (!_drawOrder.back() || _drawOrder.back()->_localZ > localZ);
    _drawOrder.push_back(child);
    child->_parent = this;
    child->_localZ = localZ;
    child->_arrival = nextArrival();
    child->_transformDirty = true;
    child->inheritLook();
    child->followParent();
}

void Node::removeChild(Node* child, bool cleanup) {
    if (!child || child->_parent != this)
        return;
    // Exit and cleanup may release other references to either node, and both are still used
    // afterwards.
    const RefPtr<Node> self = this;
    const RefPtr<Node> held = child;
    // A child that removes itself again from its own exit finds the work under way.
    if (std::exchange(child->_leaving, true))
        return;
    // Runs with the leaving mark set and the parent link still in place; the link is cut after
    // cleanup.
    child->followParent();
    if (cleanup)
        child->cleanup();
    child->_leaving = false;
    child->_parent = nullptr;

    // A visit may be walking the draw order: leave a gap, which the next sort closes.
    *std::ranges::find(_drawOrder, child) = nullptr;
    _orderDirty = true;
    if (std::erase(_children, child) == 0)
        std::erase(extras().protectedChildren, child);
}

void Node::removeAllChildren(bool cleanup) {
    const RefPtr<Node> self = this;
    // Goes through a copy because removeChild erases from the list. Protected children stay.
    for (Node* child : std::vector(_children))
        Node::removeChild(child, cleanup);
    sortChildren();
}

void Node::removeFromParentAndCleanup(bool cleanup) {
    if (_parent)
        _parent->removeChild(this, cleanup);
}

Node* Node::getChildByTag(int tag) const {
    const auto found = std::ranges::find(_children, tag, &Node::getTag);
    // The value for no tag finds nothing, even though untagged children carry it.
    return tag != kNoTag && found != _children.end() ? found->get() : nullptr;
}

Node* Node::getChildByName(std::string_view name) const {
    const auto found = std::ranges::find(_children, name, &Node::getName);
    return found != _children.end() ? found->get() : nullptr;
}

Node* Node::findDescendant(std::string_view name) const {
    if (Node* child = getChildByName(name))
        return child;
    // Direct children have been tried by now, so a match there wins over a deeper one.
    for (const Node* child : _children)
        if (Node* found = child->findDescendant(name))
            return found;
    return nullptr;
}

void Node::setLocalZOrder(int z) {
    if (z == _localZ)
        return;
    _localZ = z;
    // A new arrival number puts the node in front of siblings that already have this z.
    _arrival = nextArrival();
    if (_parent)
        _parent->_orderDirty = true;
}

bool Node::isDrawnAbove(const Node* other) const {
    if (_globalZ != other->_globalZ)
        return _globalZ > other->_globalZ;
    // A node draws itself after its children below zero and before all others: at z 0, earlier than any arrival.
    const auto placeOf = [](const Node* node) {
        // Compares the paths from the root down, step by step. For a parent with path (0, 0), a
        // child at z -1 starts with (-1, n) and is below it, while one at z 0 with arrival 7
        // starts with (0, 7) and is above.
        std::vector<std::pair<int, uint64_t>> steps{{0, 0}};
        for (; node->_parent; node = node->_parent)
            steps.emplace_back(node->_localZ, node->_arrival);
        std::ranges::reverse(steps);
        return steps;
    };
    return placeOf(this) > placeOf(other);
}

void Node::sortChildren() {
    if (!std::exchange(_orderDirty, false))
        return;
    // Gaps must go first, as the sort reads from every entry. Arrival numbers differ, so equal z
    // values still have one definite order.
    std::erase(_drawOrder, nullptr);
    std::ranges::sort(_drawOrder, {}, [](const Node* child) { return std::pair(child->_localZ, child->_arrival); });
}

std::span<Node* const> Node::getChildrenInDrawOrder() {
    sortChildren();
    return _drawOrder;
}

} // namespace engine
