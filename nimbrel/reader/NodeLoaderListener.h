#pragma once

namespace engine {
class Node;
}

namespace nimbrel {

class NodeLoader;

/// Told when a node stands with its properties, bindings and whole subtree: children first, the root last.
class NodeLoaderListener {
public:
    virtual ~NodeLoaderListener() = default;

    virtual void onNodeLoaded(engine::Node* node, NodeLoader* loader) = 0;
};

} // namespace nimbrel
