/*
 * Checks that work runs on the pool's threads while completions wait for the main thread. Waiting
 * for the pool only finishes the work, and runPostedFunctions then delivers the completions in the
 * order of queueing, also after a task that threw.
 */
#include "engine/base/TaskPool.h"

#include "engine/base/MainThread.h"

#include <gmock/gmock.h>

#include <latch>

using namespace engine;
using Kind = TaskPool::Kind;

TEST(TaskPool, CompletesInOrderOnTheMainThreadAlsoAfterAnException) {
    auto* pool = TaskPool::getInstance();
    std::vector<int> completed;
    bool releasedOnMain = false;
    {
        // A shared pointer runs its deleter even for null, so this one only records which thread
        // lets go last. The block ends its own hold and leaves the task's copy, which must not be
        // released on the worker.
        const std::shared_ptr<void> held(nullptr, [&](void*) { releasedOnMain = isMainThread(); });
        pool->enqueue(
            Kind::Other, [held] { EXPECT_FALSE(isMainThread()); }, [&] { completed.push_back(1); });
    }
    pool->enqueue(
        Kind::Other, [] { throw std::runtime_error("broken"); }, [&] { completed.push_back(2); });
    pool->enqueue(
        Kind::Other, [] {}, [&] { completed.push_back(3); });
    pool->waitUntilIdle();
    EXPECT_TRUE(completed.empty());

    runPostedFunctions();
    EXPECT_THAT(completed, testing::ElementsAre(1, 2, 3));
    EXPECT_TRUE(releasedOnMain);
}

TEST(TaskPool, KindsAndExtraWorkersRunSideBySide) {
    auto* pool = TaskPool::getInstance();
    // Each task waits until all three have arrived. With one worker too few, or with the kinds
    // sharing a queue, the wait for the pool would not end.
    std::latch allRunning(3);
    pool->setWorkerCount(Kind::Pictures, 2);
    for (const Kind kind : {Kind::Pictures, Kind::Pictures, Kind::Sounds})
        pool->enqueue(kind, [&] { allRunning.arrive_and_wait(); });
    pool->waitUntilIdle();
    EXPECT_TRUE(allRunning.try_wait());
}
