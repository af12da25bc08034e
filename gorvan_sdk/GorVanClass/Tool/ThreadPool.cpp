#include "gorvan_sdk/GorVanClass/Tool/ThreadPool.h"

#include "engine/base/Log.h"

namespace GorvanSDK {
namespace {

void runGuarded(const std::function<void()>& work) {
    try {
        work();
    } catch (const std::exception& error) {
        engine::log::error("Task threw an exception: %s", error.what());
    } catch (...) {
        engine::log::error("Task threw an unknown exception.");
    }
}

} // namespace

ThreadPool& ThreadPool::shared() {
    constexpr std::size_t kWorkers = 2;
    static ThreadPool pool(kWorkers); // Destroyed at exit, so that a queued upload is not cut off.
    return pool;
}

ThreadPool::ThreadPool(std::size_t workerCount) {
    while (_workers.size() < workerCount)
        _workers.emplace_back([this](const std::stop_token& stop) { workerThreadFunc(stop); });
}

void ThreadPool::push(Task task) {
    const std::lock_guard lock(_mutex);
    _queue.push(std::move(task));
    _wake.notify_one();
}

void ThreadPool::workerThreadFunc(const std::stop_token& stop) {
    while (true) {
        std::unique_lock lock(_mutex);
        if (!_wake.wait(lock, stop, [this] { return !_queue.empty(); }))
            return;
        const Task task = _queue.top();
        _queue.pop();
        lock.unlock();
        runGuarded(task.work);
    }
}

} // namespace GorvanSDK
