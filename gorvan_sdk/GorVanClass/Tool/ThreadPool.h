#pragma once

#include "engine/base/Worker.h"

#include <future>

namespace GorvanSDK {

/// A fixed set of workers for blocking work. Higher priorities run first.
class ThreadPool {
public:
    /// The SDK's pool of two workers.
    static ThreadPool& shared();

    explicit ThreadPool(int workerCount) : _workers(workerCount) {}
    /// Waits for everything that is queued.
    ~ThreadPool() = default;

    /// The future also carries what the function throws.
    template <class Function, class... Args>
    auto enqueue(int priority, Function&& function, Args&&... args) {
        auto call = std::bind_front(std::forward<Function>(function), std::forward<Args>(args)...);
        auto task = std::make_shared<std::packaged_task<decltype(call())()>>(std::move(call));
        auto result = task->get_future();
        push(priority, [task] { (*task)(); });
        return result;
    }

    /// For callers outside this repository, some of whom know `enqueue` by this name.
    template <class Function>
    auto submit(int priority, Function&& function) {
        return enqueue(priority, std::forward<Function>(function));
    }

    /// What the work throws is logged.
    void push(int priority, std::function<void()> work) { _workers.post(std::move(work), priority); }

private:
    engine::Worker _workers;
};

} // namespace GorvanSDK
