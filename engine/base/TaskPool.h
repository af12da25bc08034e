#pragma once

#include <functional>
#include <memory>

namespace engine {

/// Work off the main thread. Each kind has a queue and a worker of its own, so its tasks run one at a time and in
/// order.
class TaskPool {
public:
    enum class Kind { Pictures, Sounds, Other };

    static TaskPool* getInstance();

    /// Callable from any thread. The completion runs on the main thread in a later frame, also when the task throws;
    /// both closures are destroyed there, so they may hold counted objects.
    void enqueue(Kind kind, std::function<void()> task, std::function<void()> completion = {});
    /// Lets up to this many tasks of a kind run side by side; they may then end in any order.
    void setWorkerCount(Kind kind, int count);
    /// Blocks until every task has run and its completion is posted. This makes runs on fixed time repeatable.
    void waitUntilIdle();

private:
    struct State;

    TaskPool();

    std::unique_ptr<State> _state;
};

} // namespace engine
