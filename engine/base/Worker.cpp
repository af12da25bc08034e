/*
 * Runs queued tasks on threads and tells waiting callers when nothing is left to do. All workers
 * share one mutex and one `changed` condition, so that waitUntilAllIdle can judge them together;
 * each has its own `wake` condition for its idle threads and its sleeping tasks. post fills the
 * queue, work takes tasks out and runs them unlocked, and sleep records an alarm by which isIdle
 * tells sleepers from busy tasks.
 */
#include "engine/base/Worker.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <cassert>
#include <condition_variable>
#include <cstdlib>
#include <map>
#include <mutex>
#include <set>
#include <thread>
#include <utility>
#include <vector>

namespace engine {

struct Worker::State {
    std::multimap<int, std::function<void()>, std::greater<>> queue;
    std::condition_variable wake;
    std::vector<std::thread> threads;
    std::multiset<double> alarms; ///< Of the tasks that sleep, on the monotonic clock.
    int threadCount = 1;
    int running = 0;
    bool closing = false;

    // Idle means that every running task sleeps until a later time and no thread is free for the
    // queue. With two threads and two sleepers, a third, queued task does not count; with one
    // sleeper it does. An alarm that is due no longer counts, though its task has yet to wake.
    bool isIdle() const {
        const auto asleep = std::distance(alarms.upper_bound(Clock::monotonicSeconds()), alarms.end());
        return asleep == running && (queue.empty() || running == threadCount);
    }

    void work();
};

namespace {

// A task still running after this time no longer holds up the exit.
constexpr std::chrono::seconds kPatienceAtExit(5);

struct AllWorkers {
    std::mutex mutex;
    std::condition_variable changed;
    std::set<Worker::State*> states;
    bool exiting = false;
};

void stopAll();

AllWorkers& all() {
    // The first use registers stopAll. The object is never deleted, as threads may still lock its
    // mutex during exit.
    static auto* instance = (std::atexit(stopAll), new AllWorkers);
    return *instance;
}

/// A task must not run on while the libraries beneath it are torn down.
void stopAll() {
    std::unique_lock lock(all().mutex);
    all().exiting = true;
    for (auto* state : all().states)
        state->wake.notify_all();
    all().changed.wait_for(lock, kPatienceAtExit, [] {
        return std::ranges::none_of(all().states, [](const auto* state) { return state->running > 0; });
    });
}

thread_local Worker::State* currentWorker = nullptr;

// Call with the shared mutex held. On a thread that belongs to no worker, only the end of the
// process counts.
bool mustEnd() {
    return all().exiting || (currentWorker && currentWorker->closing);
}

void runGuarded(const std::function<void()> task) {
    try {
        task();
    } catch (const std::exception& error) {
        log::error("Task threw an exception: %s", error.what());
    } catch (...) {
        log::error("Task threw an unknown exception.");
    }
}

/// On a fixed clock this is the one place where sleepers learn that their time has come: between frames.
bool nudgeAndAskIfIdle(Worker::State* state) {
    if (!state->alarms.empty() && *state->alarms.begin() <= Clock::monotonicSeconds())
        state->wake.notify_all();
    return all().exiting || state->isIdle();
}

} // namespace

void Worker::State::work() {
    currentWorker = this;
    std::unique_lock lock(all().mutex);
    while (true) {
        // A closing worker still empties its queue before its threads return; at exit, queued
        // tasks are left alone.
        wake.wait(lock, [this] { return closing || (!queue.empty() && !all().exiting); });
        if (queue.empty() || all().exiting)
            return;
        auto task = std::move(queue.extract(queue.begin()).mapped());
        ++running;
        lock.unlock();
        // Emptying `task` lets the closure die before the lock is taken again, so its destructors
        // may post without a deadlock, and while the task still counts as running.
        runGuarded(std::exchange(task, nullptr));
        lock.lock();
        --running;
        all().changed.notify_all();
    }
}

Worker::Worker(int threadCount) : _state(std::make_unique<State>()) {
    _state->threadCount = std::max(threadCount, 1);
    const std::lock_guard lock(all().mutex);
    all().states.insert(_state.get());
}

// The threads need the mutex to finish, so they are joined without it. The state stays registered
// until then, so that waitUntilAllIdle still sees the last tasks. A task must not destroy its own
// worker, as a thread cannot join itself.
Worker::~Worker() {
    std::unique_lock lock(all().mutex);
    _state->closing = true;
    _state->wake.notify_all();
    lock.unlock();
    for (auto& thread : _state->threads)
        thread.join();
    lock.lock();
    all().states.erase(_state.get());
}

void Worker::post(std::function<void()> task, int priority) {
    const std::lock_guard lock(all().mutex);
    _state->queue.emplace(priority, std::move(task));
    // None is added while closing, since the destructor walks the threads without the lock.
    while (!_state->closing && std::ssize(_state->threads) < _state->threadCount)
        _state->threads.emplace_back(&State::work, _state.get());
    // Sleeping tasks wait on the same condition, so waking just one thread could reach a sleeper
    // and leave the new task lying.
    _state->wake.notify_all();
}

void Worker::dropQueuedTasks() {
    decltype(State::queue) dropped; // Destroyed outside the lock.
    const std::lock_guard lock(all().mutex);
    dropped.swap(_state->queue);
    all().changed.notify_all();
}

void Worker::setThreadCount(int count) {
    const std::lock_guard lock(all().mutex);
    _state->threadCount = std::max(_state->threadCount, count);
    // Before the first task there are no threads, and post will start them.
    while (!_state->threads.empty() && std::ssize(_state->threads) < _state->threadCount)
        _state->threads.emplace_back(&State::work, _state.get());
}

bool Worker::isBusy() const {
    const std::lock_guard lock(all().mutex);
    return _state->running > 0 || !_state->queue.empty();
}

void Worker::waitUntilIdle() const {
    std::unique_lock lock(all().mutex);
    all().changed.wait(lock, [this] { return nudgeAndAskIfIdle(_state.get()); });
}

void Worker::waitUntilAllIdle() {
    std::unique_lock lock(all().mutex);
    all().changed.wait(lock, [] { return std::ranges::all_of(all().states, nudgeAndAskIfIdle); });
}

bool Worker::sleep(double seconds) {
    assert(currentWorker);
    State& state = *currentWorker;
    std::unique_lock lock(all().mutex);
    const auto alarm = state.alarms.insert(Clock::monotonicSeconds() + seconds);
    // One more sleeper may make the worker idle.
    all().changed.notify_all();
    for (double left; !mustEnd() && (left = *alarm - Clock::monotonicSeconds()) > 0;) {
        // A fixed clock does not run by itself, so a timeout would mean nothing; nudgeAndAskIfIdle
        // wakes the sleeper once the alarm is due. Posts wake it too, hence the loop that works
        // out the time left again.
        if (Clock::isFixed())
            state.wake.wait(lock);
        else
            state.wake.wait_for(lock, std::chrono::duration<double>(left));
    }
    state.alarms.erase(alarm);
    return !mustEnd();
}

bool Worker::isEnding() {
    const std::lock_guard lock(all().mutex);
    return mustEnd();
}

} // namespace engine
