#pragma once

#include "engine/scene/Node.h"

namespace engine {

/// What few nodes use. Private to the files of Node.
struct Node::Extras {
    std::string name;
    RefPtr<Ref> userObject;
    RefPtr<Ref> batch;
    void* userData = nullptr;
    std::vector<RefPtr<Node>> protectedChildren;
    bool hasListened = false;
    Vec2 skew;
    /// Rotation about x and y.
    Vec2 tilt;
    float positionZ = 0;
    float scaleZ = 1;
};

/// Protected children too. The function may change the tree: a child that has left meanwhile is skipped.
template <class Function>
void Node::forEachChild(Function function) {
    if (_drawOrder.empty())
        return;
    std::vector<RefPtr<Node>> children = extrasOrDefaults().protectedChildren;
    children.insert(children.end(), _children.begin(), _children.end());
    for (Node* child : children)
        if (child->_parent == this)
            function(child);
}

} // namespace engine
