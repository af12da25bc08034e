/*
 * Sends each task to the worker of its kind and brings the job back to the main thread, where its
 * completion runs and its closures are destroyed.
 */
#include "engine/base/TaskPool.h"

#include "engine/base/MainThread.h"

#include <algorithm>

namespace engine {
namespace {

struct Job {
    std::function<void()> task;
    std::function<void()> completion;
};

/// Hands the job back to the main thread, however its task ends.
struct Homeward {
    std::shared_ptr<Job> job;

    ~Homeward() {
        postToMainThread([job = std::move(job)] {
            if (job->completion)
                job->completion();
        });
    }
};

} // namespace

TaskPool* TaskPool::getInstance() {
    static auto* instance = new TaskPool;
    return instance;
}

void TaskPool::enqueue(Kind kind, std::function<void()> task, std::function<void()> completion) {
    workerOf(kind).post([job = std::make_shared<Job>(Job{std::move(task), std::move(completion)})]() mutable {
        // Moves the reference out of the closure, so that nothing on the worker keeps the job
        // alive once the destructor has posted it, even after an exception.
        const Homeward running{std::move(job)};
        running.job->task();
    });
}

void TaskPool::waitUntilIdle() {
    std::ranges::for_each(_workers, &Worker::waitUntilIdle);
}

} // namespace engine
