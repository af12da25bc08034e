#pragma once

#include <string>

namespace kiv {

/// Lives for the tick of an agent. Trees start and wake each other from inside their ticks; this keeps one that never
/// stops doing so from using up the stack.
class Nesting {
public:
    static constexpr int kDeepest = 64;

    Nesting();
    Nesting(const Nesting&) = delete;
    ~Nesting();

    static bool isAtLimit();
    /// Whether a tree may start now. The first refusal is logged, and holds for all trees until the outermost tick has
    /// returned: a tree that starts itself twice would otherwise try every branch.
    static bool admits(const std::string& file);
};

} // namespace kiv
