#pragma once

#include "runtimes/tree/format/AgentMeta.h"

#include <stdexcept>
#include <string_view>

namespace behaviac {

/// What is wrong with a tree file, and on which line.
class TreeError : public std::runtime_error {
public:
    TreeError(int line, const std::string& message) : std::runtime_error(message), line(line) {}

    int line;
};

/// A tree file with every name looked up and every value of the right type. It never changes, so all runs share it.
/// The form of the file is told in assets/README.md.
struct Tree {
    /// A constant, a property or a call.
    struct Operand {
        /// What its user wants. It differs from what a property or a call gives only between Int and Float.
        Type type = Type::None;
        Value constant;
        const Property* property = nullptr;
        const Method* method = nullptr;
        /// The values of a call; empty when all are constants, which then lie ready in `constantArguments`.
        std::vector<Operand> arguments;
        std::vector<Value> constantArguments;

        bool isConstant() const { return !property && !method; }
    };

    enum class Kind { Sequence, Select, All, Loop, Not, Do, Check, Set };
    enum class Comparison { Equal, NotEqual, Less, LessOrEqual, Greater, GreaterOrEqual };

    struct Node {
        static constexpr int kForever = -1;

        Kind kind = Kind::Sequence;
        /// The node's place in the state of a run.
        int index = 0;
        std::vector<Node> children;
        /// `Do`: the call. `Check`: the two sides. `Set`: the property and its new value.
        std::vector<Operand> operands;
        int times = kForever;
        EBTStatus result = BT_SUCCESS;
        Comparison comparison = Comparison::Equal;
    };

    static constexpr int kDeepestNesting = 64;

    /// Throws TreeError.
    static Tree parse(std::string_view xml, std::shared_ptr<const AgentMeta> meta);

    std::shared_ptr<const AgentMeta> meta;
    Node root;
    int nodeCount = 0;
};

} // namespace behaviac
