/*
 * Steps the scheduler by hand, frame by frame, and compares the numbers of the frames in which
 * timers fired. The fixture's run drives everything, functions posted to the main thread included.
 * The scheduler is shared, so the fixture removes its timers at the end, and a test that changes
 * the time scale sets it back.
 */
#include "engine/base/Scheduler.h"

#include "engine/base/MainThread.h"

#include <gtest/gtest.h>

#include <cmath>
#include <thread>

using namespace engine;

namespace {

struct SchedulerTest : testing::Test {
    Scheduler& scheduler = *Scheduler::getInstance();
    int frame = 0;
    std::vector<int> firings;

    // The timers call into this object and would outlive it otherwise.
    ~SchedulerTest() override { scheduler.unscheduleAll(this); }
    void fire(float) { firings.push_back(frame); }
    // The key is the same each time, so a new start replaces the timer before it.
    void start(Timing timing) {
        scheduler.schedule(
            this, "key", [this](float dt) { fire(dt); }, timing);
    }
    void run(int frames, float dt = 1.0f / 60) {
        while (frames-- > 0) {
            // Counted before the update, so the first frame is number 1.
            ++frame;
            scheduler.update(dt);
        }
    }
};

TEST_F(SchedulerTest, TimersFireInTheFrameInWhichTheirTimeEnds) {
    // At 60 frames a second 0.1 seconds are 6 frames. Repeats come on top of the first firing, so
    // two of them give three firings, at 6, 9 and 12. An interval shorter than a frame fires once
    // in each frame.
    const std::pair<Timing, std::vector<int>> cases[] = {
        {Timing::once(0), {1}},
        {Timing::once(0.1f), {6}},
        {{.interval = 0.1f, .repeats = 0}, {6}},
        {{.interval = 0.05f, .repeats = 2, .delay = 0.1f}, {6, 9, 12}},
        {{.interval = 0.016f, .repeats = 2}, {1, 2, 3}},
        {Timing::once(INFINITY), {}},
        {Timing::every(1), {60, 120}},
    };
    for (const auto& [timing, expected] : cases) {
        frame = 0;
        start(timing);
        run(130);
        EXPECT_EQ(std::exchange(firings, {}), expected);
    }
}

TEST_F(SchedulerTest, ALongFrameFiresOnceAndKeepsTheRemainder) {
    start(Timing::every(1));
    // Of 3.5 seconds, three whole intervals count as one firing and 0.5 remain. Two frames of 0.25
    // complete the next second in frame 3.
    run(1, 3.5f);
    run(2, 0.25f);
    EXPECT_EQ(firings, (std::vector{1, 3}));
}

TEST_F(SchedulerTest, AKeyedTimerStartsAnewButAMemberTimerKeepsItsTime) {
    // Both timers start at frame 0 and again at frame 30. The member timer ignores the second
    // start and fires at 60, while the keyed one begins again and fires at 90.
    for (int round = 0; round < 2; ++round) {
        start(Timing::once(1));
        scheduler.schedule(this, &SchedulerTest::fire, Timing::once(1));
        run(30);
    }
    run(60);
    EXPECT_EQ(firings, (std::vector{60, 90}));
}

TEST_F(SchedulerTest, WhatACallbackSchedulesOrPostsWaitsForTheNextFrame) {
    // Frame 1 runs the outer function, frame 2 the inner one, which starts the timer, and frame 3
    // fires it. Joining makes sure that the first post is there before frame 1.
    std::thread([this] { postToMainThread([this] { postToMainThread([this] { start(Timing::once(0)); }); }); }).join();
    run(5);
    EXPECT_EQ(firings, (std::vector{3}));
}

TEST_F(SchedulerTest, UpdatesRunByPriorityOnScaledTimeAndEndWithTheirTarget) {
    struct Ticker : Ref {
        std::function<void(float)> update;
    };
    std::string order;
    auto late = makeRef<Ticker>();
    auto early = makeRef<Ticker>();
    late->update = [&](float) { order += 'l'; };
    early->update = [&](float dt) { order += dt == 3 ? 'e' : '?'; };
    scheduler.scheduleUpdate(late.get(), 1);
    scheduler.scheduleUpdate(early.get());
    // Scheduling the same target twice must not make it run twice.
    scheduler.scheduleUpdate(early.get());
    scheduler.setTimeScale(3);
    run(1, 1);
    // The object dies without being unscheduled. The first frame gave "el", the second adds only
    // "l".
    early = nullptr;
    run(1, 1);
    scheduler.setTimeScale(1);
    EXPECT_EQ(order, "ell");
}

TEST(MainThread, PassesToNoLaterThreadWhenItEnds) {
    // The system may give a later thread the id of one that has ended, and that must not make it
    // the main thread. The test then takes the role back for those that follow.
    std::thread(becomeMainThread).join();
    std::thread([] { EXPECT_FALSE(isMainThread()); }).join();
    becomeMainThread();
}

} // namespace
