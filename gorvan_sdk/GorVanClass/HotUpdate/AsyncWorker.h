#pragma once

#include "engine/base/Worker.h"

#include <memory>
#include <mutex>

/// One background thread that runs its tasks in the order of their submission.
class AsyncWorker {
public:
    AsyncWorker() = default;
    AsyncWorker(const AsyncWorker&) = delete;
    ~AsyncWorker() { cancelPendingTasks(); }

    /// Any thread, also from a task.
    void submitTask(std::function<void()> task) {
        const std::lock_guard lock(_mutex);
        if (_worker)
            _worker->post(std::move(task));
    }

    /// From the submission of a task until the last one has ended.
    bool isPending() const {
        const std::lock_guard lock(_mutex);
        return _worker && _worker->isBusy();
    }

    /// Drops what is queued and waits for what is running. No task runs afterwards.
    void cancelPendingTasks() {
        std::unique_lock lock(_mutex);
        const auto ending = std::move(_worker);
        lock.unlock();
        if (ending)
            ending->dropQueuedTasks();
    }

private:
    mutable std::mutex _mutex;
    std::unique_ptr<engine::Worker> _worker = std::make_unique<engine::Worker>();
};
