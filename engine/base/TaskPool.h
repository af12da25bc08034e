#pragma once

#include "engine/base/Worker.h"

#include <array>

namespace engine {

/// Work off the main thread. Each kind has a worker of its own, so its tasks run one at a time and in order.
class TaskPool {
public:
    enum class Kind { Pictures, Sounds, Refinements, Other };

    static TaskPool* getInstance();

    /// Callable from any thread. The completion runs on the main thread in a later frame, also when the task throws;
    /// both closures are destroyed there, so they may hold counted objects.
    void enqueue(Kind kind, std::function<void()> task, std::function<void()> completion = {});
    /// Lets up to this many tasks of a kind run side by side; they may then end in any order.
    void setWorkerCount(Kind kind, int count) { workerOf(kind).setThreadCount(count); }
    /// Blocks until every task has run and its completion is posted.
    void waitUntilIdle();

private:
    TaskPool() = default;

    Worker& workerOf(Kind kind) { return _workers.at(static_cast<std::size_t>(kind)); }

    std::array<Worker, 4> _workers{Worker(), Worker(), Worker(), Worker()};
};

} // namespace engine
