#pragma once

#include <condition_variable>
#include <functional>
#include <future>
#include <mutex>
#include <queue>
#include <thread>

namespace GorvanSDK {

/// A fixed set of workers for blocking work. Higher priorities run first; equal ones in no particular order.
class ThreadPool {
public:
    struct Task {
        int priority = 0;
        std::function<void()> work;

        bool operator<(const Task& other) const { return priority < other.priority; }
    };

    /// The SDK's pool of two workers.
    static ThreadPool& shared();

    explicit ThreadPool(std::size_t workerCount);
    /// Waits for everything that is queued.
    ~ThreadPool() = default;

    /// The future also carries what the function throws.
    template <class Function, class... Args>
    auto enqueue(int priority, Function&& function, Args&&... args) {
        auto call = std::bind_front(std::forward<Function>(function), std::forward<Args>(args)...);
        auto task = std::make_shared<std::packaged_task<decltype(call())()>>(std::move(call));
        auto result = task->get_future();
        push({priority, [task] { (*task)(); }});
        return result;
    }

    void push(Task task);

private:
    void workerThreadFunc(const std::stop_token& stop);

    std::mutex _mutex;
    std::condition_variable_any _wake;
    std::priority_queue<Task> _queue;
    /// Last, so that the workers are stopped and joined while the rest still stands.
    std::vector<std::jthread> _workers;
};

} // namespace GorvanSDK
