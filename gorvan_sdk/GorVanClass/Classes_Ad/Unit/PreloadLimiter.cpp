/*
 * Queues tasks and lets a repeating timer run one a tick. The timer runs just while tasks wait, so
 * processTask can count on a front element.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/PreloadLimiter.h"

#include "engine/base/Scheduler.h"

using namespace engine;

namespace ad {
namespace {

constexpr const char* kTimer = "PreloadLimiterTask";
constexpr float kSpacing = 0.6f;

} // namespace

void PreloadLimiter::addTask(std::function<void()> task) {
    _tasks.push_back(std::move(task));
    auto* scheduler = Scheduler::getInstance();
    if (!scheduler->isScheduled(this, kTimer))
        scheduler->schedule(this, kTimer, std::bind_front(&PreloadLimiter::processTask, this), Timing::every(kSpacing));
}

void PreloadLimiter::processTask(float) {
    const auto task = std::move(_tasks.front());
    _tasks.pop_front();
    // Already off the queue, so a task may add another, which the check below then sees.
    task();
    if (_tasks.empty())
        Scheduler::getInstance()->unschedule(this, kTimer);
}

} // namespace ad
