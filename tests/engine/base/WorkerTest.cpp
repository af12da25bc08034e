/*
 * Runs worker threads on a clock that stands still until the test moves it, so sleeps take exact
 * times and no real waiting. A worker does its tasks one after the other, and a sleeping one
 * counts as idle for those who wait but as busy when asked.
 */
#include "engine/base/Worker.h"

#include "engine/base/Clock.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

TEST(Worker, SleepsOnTheFixedClockAndHoldsBackWhatIsQueuedBehind) {
    Clock::fix(0);
    std::vector<double> wokenAt;
    Worker worker;
    for (const double seconds : {2, 3})
        worker.post([&, seconds] {
            Worker::sleep(seconds);
            wokenAt.push_back(Clock::monotonicSeconds());
        });
    for (int second = 0; second < 7; ++second) {
        // The worker has to react to the last step before time moves on. The first task wakes at
        // 2, and only then does the second begin its 3 seconds, which end at 5.
        Worker::waitUntilAllIdle();
        EXPECT_EQ(worker.isBusy(), second < 5);
        Clock::advance(1);
    }
    EXPECT_THAT(wokenAt, ElementsAre(2, 5));
}

TEST(Worker, AtItsEndCutsSleepsShortAndRunsWhatWasNotDropped) {
    Clock::fix(0);
    std::vector<std::string> done;
    {
        Worker worker;
        worker.post([&] { done.push_back(Worker::sleep(1000) ? "slept" : "woken"); });
        // Returns once the first task sleeps. It has then left the queue, so dropping the queue
        // removes only the second.
        worker.waitUntilIdle();
        worker.post([&] { done.push_back("dropped"); });
        worker.dropQueuedTasks();
        worker.post([&] { done.push_back("queued"); });
    }
    // Leaving the block ends the worker: the sleep returns false at once and the task queued last
    // still runs.
    EXPECT_THAT(done, ElementsAre("woken", "queued"));
}
