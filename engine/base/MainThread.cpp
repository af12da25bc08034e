#include "engine/base/MainThread.h"

#include <mutex>
#include <thread>
#include <vector>

namespace engine {
namespace {

struct MainThread {
    const std::thread::id id = std::this_thread::get_id();
    std::mutex mutex;
    std::vector<std::function<void()>> posted;
};

MainThread& mainThread() {
    static auto* instance = new MainThread;
    return *instance;
}

[[maybe_unused]] const MainThread& claimedAtLoad = mainThread();

} // namespace

bool isMainThread() {
    return mainThread().id == std::this_thread::get_id();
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
        const std::lock_guard lock(mainThread().mutex);
        due.swap(mainThread().posted);
    }
    for (const auto& function : due)
        if (function)
            function();
}

} // namespace engine
