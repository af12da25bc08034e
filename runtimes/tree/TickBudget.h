#pragma once

namespace behaviac {

/// Lives for an update of many agents and for each tick. Whatever runs inside the outermost one shares its steps: the
/// trees that start and wake each other, and the passes of their loops. What finds none left goes on at the next
/// update.
class TickBudget {
public:
    static constexpr int kSteps = 500;
    /// Of ticks inside ticks, which use up the stack.
    static constexpr int kDeepest = 64;

    TickBudget();
    ~TickBudget();
    TickBudget(const TickBudget&) = delete;

    /// Whether a tick may run now.
    static bool hasRoom();
    /// For one more pass of a loop.
    static bool takeStep();
};

} // namespace behaviac
