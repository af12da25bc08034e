#pragma once

#include "engine/base/MainThread.h"
#include "engine/base/Ref.h"

#include <climits>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {

/// When a timer fires: first after `delay` (or one `interval` without a delay), then `repeats` more times.
struct Timing {
    static constexpr unsigned kForever = UINT_MAX;

    float interval = 0;
    unsigned repeats = kForever;
    float delay = 0;

    static constexpr Timing every(float interval) { return {.interval = interval}; }
    static constexpr Timing once(float delay) { return {.repeats = 0, .delay = delay}; }
};

/// Per-frame updates and timers. Whatever is scheduled first runs in the next frame; anything may be scheduled or
/// unscheduled from inside a callback, and calls from other threads are handed to the main thread.
class Scheduler {
public:
    using Callback = std::function<void(float dt)>;

    /// Whom a timer belongs to: any address, never held. The timers of a counted object end with it.
    struct Target {
        template <class T>
        Target(T* object) {
            if constexpr (std::is_convertible_v<T*, const Ref*>)
                address = counted = const_cast<Ref*>(static_cast<const Ref*>(object));
            else
                address = object;
        }

        const void* address = nullptr;
        Ref* counted = nullptr;
    };

    static Scheduler* getInstance();

    /// A timer of the same target and key that is still pending is replaced, and its time starts again.
    void schedule(Target target, std::string key, Callback callback, Timing timing, bool paused = false);
    void unschedule(Target target, const std::string& key);
    bool isScheduled(Target target, const std::string& key);

    /// A timer of the same member function that is still pending is left as it is.
    template <class T, class Base>
    void schedule(T* target, void (Base::*method)(float), Timing timing, bool paused = false) {
        scheduleUnlessPending(
            target, keyOf(method), [=](float dt) { (target->*method)(dt); }, timing, paused);
    }
    template <class Base>
    void unschedule(Target target, void (Base::*method)(float)) {
        unschedule(target, keyOf(method));
    }
    template <class Base>
    bool isScheduled(Target target, void (Base::*method)(float)) {
        return isScheduled(target, keyOf(method));
    }

    /// Calls `target->update(dt)` once a frame, lower priorities first, before the timers.
    template <class T>
    void scheduleUpdate(T* target, int priority = 0, bool paused = false) {
        addUpdate(
            target, [](Ref* object, float dt) { static_cast<T*>(object)->update(dt); }, priority, paused);
    }
    void unscheduleUpdate(Target target);
    void unscheduleAll(Target target);

    void pauseTarget(Target target);
    void resumeTarget(Target target);
    /// False for a target with nothing scheduled.
    bool isTargetPaused(Target target);

    /// Multiplies the time of updates, timers and actions.
    void setTimeScale(float scale) { _timeScale = scale; }
    float getTimeScale() const { return _timeScale; }

    /// One frame: posted functions, updates, timers.
    void update(float dt);

private:
    using UpdateFunction = void (*)(Ref*, float);
    struct Record;
    struct Timer;
    struct Update;

    Scheduler();
    ~Scheduler();

    template <class Method>
    static std::string keyOf(Method method) {
        return {reinterpret_cast<const char*>(&method), sizeof method};
    }

    void scheduleUnlessPending(Target target, std::string key, Callback callback, Timing timing, bool paused);
    void addUpdate(Ref* target, UpdateFunction function, int priority, bool paused);
    Record* find(Target target);
    std::shared_ptr<Record> recordFor(Target target, bool paused);
    void forget(Record& record);
    void finish(Timer& timer);
    void runUpdates(size_t count, float dt);
    void runTimers(size_t count, float dt);

    std::unordered_map<const void*, std::shared_ptr<Record>> _records;
    std::vector<Update> _updates;
    std::vector<std::unique_ptr<Timer>> _timers;
    bool _updatesChanged = false;
    float _timeScale = 1;
};

} // namespace engine
