/*
 * Numbers the threads, remembers which number is the main one, and keeps a locked queue of
 * functions that other threads want run there. Posting appends to the queue and
 * `runPostedFunctions` empties it.
 */
#include "engine/base/MainThread.h"

#include <atomic>
#include <mutex>
#include <vector>

namespace engine {
namespace {

/// Unlike the system's id, it never passes to a later thread.
unsigned thisThread() {
    static std::atomic<unsigned> count = 0;
    // Counts from 1, given on a thread's first call.
    thread_local const unsigned number = ++count;
    return number;
}

struct MainThread {
    std::atomic<unsigned> number = thisThread();
    std::mutex mutex;
    std::vector<std::function<void()>> posted;
};

MainThread& mainThread() {
    static auto* instance = new MainThread;
    return *instance;
}

// Forces the state to be made while the library loads, so that the loading thread's number is the
// first one kept.
[[maybe_unused]] const MainThread& claimedAtLoad = mainThread();

} // namespace

void becomeMainThread() {
    mainThread().number = thisThread();
}

bool isMainThread() {
    return mainThread().number == thisThread();
}

void postToMainThread(std::function<void()> function) {
    const std::lock_guard lock(mainThread().mutex);
    mainThread().posted.push_back(std::move(function));
}

void runOnMainThread(std::function<void()> function) {
    if (isMainThread())
        function();
    else
        postToMainThread(std::move(function));
}

void runPostedFunctions() {
    std::vector<std::function<void()>> due;
    {
        // The lock covers the swap alone: a due function may post again without a deadlock, and
        // what it posts waits for the next run.
        const std::lock_guard lock(mainThread().mutex);
        due.swap(mainThread().posted);
    }
    for (const auto& function : due)
        if (function)
            function();
}

} // namespace engine
