#pragma once

#include <string>

namespace engine {
class Node;
class Ref;
class Value;
} // namespace engine

namespace nimbrel {

/// Receives the nodes that a scene file names, and the properties that no loader knows.
class KIVMemberVariableAssigner {
public:
    virtual ~KIVMemberVariableAssigner() = default;

    /// True when the node was taken.
    virtual bool onAssignKIVMemberVariable(engine::Ref* target, const std::string& name, engine::Node* node) = 0;
    /// Follows every `onAssignKIVMemberVariable`, whatever that answered.
    virtual void onAssignKIVMemberVariableWithClass(engine::Ref* /*target*/, const std::string& /*name*/,
                                                    engine::Node* /*node*/, const std::string& /*className*/) {}
    /// True when the property was taken. The target is the node that carries it.
    virtual bool onAssignKIVCustomProperty(engine::Ref* /*target*/, const std::string& /*name*/,
                                           const engine::Value& /*value*/) {
        return false;
    }
};

} // namespace nimbrel
