#pragma once

#include <functional>
#include <memory>

namespace engine {

/// Threads with a queue of tasks. All work off the main thread runs on one, so that a run on fixed time can wait for
/// it and never races. Every call is thread-safe.
class Worker {
public:
    /// The threads start with the first task.
    explicit Worker(int threadCount = 1);
    /// Waits for everything that is queued; its sleeps end at once.
    ~Worker();

    /// Higher priorities run first, equal ones in order. What a task throws is logged.
    void post(std::function<void()> task, int priority = 0);
    void dropQueuedTasks();
    /// Only ever adds threads.
    void setThreadCount(int count);

    /// From the posting of a task until the last one has ended.
    bool isBusy() const;
    /// Blocks until each task has ended, or sleeps until a later time, or waits behind one that does.
    void waitUntilIdle() const;
    static void waitUntilAllIdle();

    /// Lets a task, and only a task, wait on `Clock`. False when it was cut short because its worker or the process is
    /// ending.
    static bool sleep(double seconds);
    /// Whether the calling task should give up, for the same reasons.
    static bool isEnding();

    struct State;

private:
    std::unique_ptr<State> _state;
};

} // namespace engine
