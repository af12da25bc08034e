#include "engine/base/TaskPool.h"

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"

#include <condition_variable>
#include <cstdlib>
#include <deque>
#include <map>
#include <mutex>
#include <thread>

namespace engine {
namespace {

constexpr std::chrono::seconds kPatienceAtExit(5);

struct Job {
    std::function<void()> task;
    std::function<void()> completion;
};

struct Queue {
    std::deque<std::shared_ptr<Job>> jobs;
    int workers = 0;
    int wantedWorkers = 1;
};

void run(std::shared_ptr<Job> job) {
    try {
        job->task();
    } catch (const std::exception& failure) {
        log::error("A background task failed: %s", failure.what());
    } catch (...) {
        log::error("A background task failed");
    }
    postToMainThread([job = std::move(job)] {
        if (job->completion)
            job->completion();
    });
}

} // namespace

struct TaskPool::State {
    std::mutex mutex;
    std::condition_variable changed;
    std::map<Kind, Queue> queues;
    int unfinished = 0;
    int running = 0;
    bool exiting = false;

    void work(Queue& queue) {
        std::unique_lock lock(mutex);
        while (true) {
            changed.wait(lock, [&] { return !queue.jobs.empty() && !exiting; });
            auto job = std::move(queue.jobs.front());
            queue.jobs.pop_front();
            ++running;
            lock.unlock();
            run(std::move(job));
            lock.lock();
            --running;
            --unfinished;
            changed.notify_all();
        }
    }

    /// A task must not run on while the libraries beneath it are torn down.
    void stop() {
        std::unique_lock lock(mutex);
        exiting = true;
        changed.notify_all();
        changed.wait_for(lock, kPatienceAtExit, [&] { return running == 0; });
    }
};

TaskPool::TaskPool() : _state(std::make_unique<State>()) {
    std::atexit([] { getInstance()->_state->stop(); });
}

TaskPool* TaskPool::getInstance() {
    static auto* instance = new TaskPool;
    return instance;
}

void TaskPool::enqueue(Kind kind, std::function<void()> task, std::function<void()> completion) {
    const std::lock_guard lock(_state->mutex);
    auto& queue = _state->queues[kind];
    queue.jobs.push_back(std::make_shared<Job>(Job{std::move(task), std::move(completion)}));
    ++_state->unfinished;
    for (; queue.workers < queue.wantedWorkers; ++queue.workers)
        std::thread(&State::work, _state.get(), std::ref(queue)).detach();
    _state->changed.notify_all();
}

void TaskPool::setWorkerCount(Kind kind, int count) {
    const std::lock_guard lock(_state->mutex);
    _state->queues[kind].wantedWorkers = std::max(count, 1);
}

void TaskPool::waitUntilIdle() {
    std::unique_lock lock(_state->mutex);
    _state->changed.wait(lock, [&] { return _state->unfinished == 0 || _state->exiting; });
}

} // namespace engine
