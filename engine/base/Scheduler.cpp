/*
 * Runs per-frame updates and keyed timers for targets known by address. A target's record, shared
 * by its timers and its update, carries the pause flag and is found through `_records`. Each frame
 * runs posted functions, then updates by priority, then timers. Callbacks may schedule and
 * unschedule freely, because cancelling only marks an entry as finished or stale; the lists are
 * compacted at fixed points of the frame.
 */
#include "engine/base/Scheduler.h"

#include <algorithm>
#include <cassert>
#include <cmath>

namespace engine {
namespace {

// Sixty frames of 1/60 s must make a second, however the floats round.
constexpr double kTolerance = 1e-5;

} // namespace

/// What one target has scheduled.
struct Scheduler::Record {
    // Key in `_records`; null once the record has been forgotten.
    const void* address = nullptr;
    WeakPtr<Ref> counted;
    // A dead target and one that never was a counted object both read null in `counted`; this
    // tells them apart.
    bool isCounted = false;
    bool paused = false;
    /// Tells the present update from one that was unscheduled and is still in the list; 0 without one.
    unsigned updateNumber = 0;
    // The last number handed out. It never goes back, so an old list entry cannot match a later
    // update of the same record.
    unsigned updatesSoFar = 0;
    // Pending timers only, owned by `_timers`; `finish` and `forget` take them out before they are
    // freed.
    std::vector<Timer*> timers;

    bool isOrphaned() const { return isCounted && !counted; }
};

struct Scheduler::Timer {
    std::shared_ptr<Record> record;
    std::string key;
    Callback callback;
    // Unless it is `kForever`, `repeats` counts the calls after the first: 2 gives three calls.
    Timing timing;
    double waited = 0;
    // The real time passed to the callback, unlike `waited`, which keeps a remainder from one call
    // to the next.
    double sinceLastCall = 0;
    bool hasFired = false;
    // The timer stays in `_timers` until the end of `runTimers`, so indices and references hold
    // during the loop.
    bool finished = false;

    /// Lets time pass and answers whether the timer is due.
    bool advance(float dt) {
        waited += dt;
        sinceLastCall += dt;
        const double due = !hasFired && timing.delay > 0 ? timing.delay : timing.interval;
        if (waited + kTolerance < due)
            return false;
        // Keeps the overshoot so that calls do not drift: at interval 0.5 and steps of 0.2 the
        // third step reaches 0.6, fires and leaves 0.1. A long step fires once, and `fmod` drops
        // the periods missed. The tolerance can make the difference negative, hence the `max`; an
        // interval of 0 is due at every step and must not reach `fmod`.
        waited = timing.interval > 0 ? std::fmod(std::max(0.0, waited - due), timing.interval) : 0;
        hasFired = true;
        return true;
    }
};

struct Scheduler::Update {
    std::shared_ptr<Record> record;
    UpdateFunction function;
    int priority;
    unsigned number;

    bool isStale() const { return record->updateNumber != number; }
};

// Defined here, where `Timer` and `Update` are complete types that the lists can destroy.
Scheduler::Scheduler() = default;
Scheduler::~Scheduler() = default;

Scheduler* Scheduler::getInstance() {
    static auto* instance = new Scheduler;
    return instance;
}

void Scheduler::schedule(Target target, std::string key, Callback callback, Timing timing, bool paused) {
    if (!isMainThread())
        return postToMainThread([=, this] { schedule(target, key, callback, timing, paused); });
    // Must come before `recordFor`: removing a target's last timer forgets its record, and the new
    // timer would then hang on one that `find` no longer sees.
    unschedule(target, key);
    auto record = recordFor(target, paused);
    _timers.push_back(std::make_unique<Timer>(record, std::move(key), std::move(callback), timing));
    record->timers.push_back(_timers.back().get());
}

void Scheduler::scheduleUnlessPending(Target target, std::string key, Callback callback, Timing timing, bool paused) {
    if (!isMainThread())
        return postToMainThread([=, this] { scheduleUnlessPending(target, key, callback, timing, paused); });
    if (!isScheduled(target, key))
        schedule(target, std::move(key), std::move(callback), timing, paused);
}

void Scheduler::unschedule(Target target, const std::string& key) {
    if (!isMainThread())
        return postToMainThread([=, this] { unschedule(target, key); });
    if (const Record* record = find(target))
        if (const auto timer = std::ranges::find(record->timers, key, &Timer::key); timer != record->timers.end())
            finish(**timer);
}

bool Scheduler::isScheduled(Target target, const std::string& key) {
    const Record* record = find(target);
    return record && std::ranges::find(record->timers, key, &Timer::key) != record->timers.end();
}

void Scheduler::addUpdate(Ref* target, UpdateFunction function, int priority, bool paused) {
    auto record = recordFor(target, paused);
    // A second call changes no more than the pause flag, which `recordFor` has already set;
    // function and priority stay as they were.
    if (record->updateNumber != 0)
        return;
    record->updateNumber = ++record->updatesSoFar;
    _updates.push_back({record, function, priority, record->updateNumber});
    _updatesChanged = true;
}

void Scheduler::unscheduleUpdate(Target target) {
    if (Record* record = find(target)) {
        record->updateNumber = 0;
        _updatesChanged = true;
        // A record with neither update nor timers is dropped, and its pause flag with it.
        if (record->timers.empty())
            forget(*record);
    }
}

void Scheduler::unscheduleAll(Target target) {
    if (!isMainThread())
        return postToMainThread([=, this] { unscheduleAll(target); });
    if (Record* record = find(target))
        forget(*record);
}

void Scheduler::pauseTarget(Target target) {
    // A target with nothing scheduled has no record, so the pause is not remembered for it.
    if (Record* record = find(target))
        record->paused = true;
}

void Scheduler::resumeTarget(Target target) {
    if (Record* record = find(target))
        record->paused = false;
}

bool Scheduler::isTargetPaused(Target target) {
    const Record* record = find(target);
    return record && record->paused;
}

void Scheduler::update(float dt) {
    if (std::exchange(_updatesChanged, false)) {
        std::erase_if(_updates, [](const Update& update) { return update.isStale(); });
        // Lower priorities run first; the stable sort keeps equal ones in the order they were
        // added.
        if (!std::ranges::is_sorted(_updates, {}, &Update::priority))
            std::ranges::stable_sort(_updates, {}, &Update::priority);
    }
    // Counted before anything runs, so what posted functions, updates and timers add waits for the
    // next frame.
    const size_t updates = _updates.size();
    const size_t timers = _timers.size();

    runPostedFunctions();
    runUpdates(updates, dt * _timeScale);
    runTimers(timers, dt * _timeScale);
}

void Scheduler::runUpdates(size_t count, float dt) {
    for (size_t i = 0; i < count; ++i) {
        // Not to be used after the function has run, since the call may add an update and move the
        // list.
        const Update& update = _updates[i];
        if (update.isStale())
            continue;
        // Held for the call, so the target may drop its own last reference in it.
        const RefPtr<Ref> target = update.record->counted;
        if (!target)
            forget(*update.record);
        else if (!update.record->paused)
            update.function(target, dt);
    }
}

void Scheduler::runTimers(size_t count, float dt) {
    for (size_t i = 0; i < count; ++i) {
        // The list may grow during a callback, but the timer stays in place because the list holds
        // pointers.
        Timer& timer = *_timers[i];
        // `forget` marks all timers of the dead target as finished, so the next check skips this
        // one and the loop skips the rest.
        if (!timer.finished && timer.record->isOrphaned())
            forget(*timer.record);
        // `advance` comes last, so no time passes for a paused timer.
        if (timer.finished || timer.record->paused || !timer.advance(dt))
            continue;
        // A timer's last call already finds it gone, so the call may schedule it anew.
        if (timer.timing.repeats != Timing::kForever && timer.timing.repeats-- == 0)
            finish(timer);
        // Null for a target that is not a counted object; the callback runs all the same.
        const RefPtr<Ref> target = timer.record->counted;
        timer.callback(static_cast<float>(std::exchange(timer.sinceLastCall, 0)));
    }

    // What a closure captured may schedule or unschedule as it dies, so closures go before the list is compacted.
    for (size_t i = 0; i < _timers.size(); ++i)
        if (_timers[i]->finished)
            std::exchange(_timers[i]->callback, nullptr);
    // A closure's death may finish a timer the loop has already passed. That one still has its
    // callback and stays until the next frame.
    std::erase_if(_timers, [](const auto& timer) { return timer->finished && !timer->callback; });
}

Scheduler::Record* Scheduler::find(Target target) {
    assert(isMainThread());
    const auto found = _records.find(target.address);
    if (found == _records.end())
        return nullptr;
    if (!found->second->isOrphaned())
        return found->second.get();
    // The address may since belong to a new object, which must not inherit the dead one's timers
    // or pause flag.
    forget(*found->second);
    return nullptr;
}

std::shared_ptr<Scheduler::Record> Scheduler::recordFor(Target target, bool paused) {
    if (!find(target))
        _records[target.address] = std::make_shared<Record>(target.address, target.counted, target.counted != nullptr);
    auto record = _records[target.address];
    // The flag belongs to the whole target: scheduling one timer also pauses or resumes its others
    // and its update.
    record->paused = paused;
    return record;
}

void Scheduler::forget(Record& record) {
    for (Timer* timer : std::exchange(record.timers, {}))
        timer->finished = true;
    record.updateNumber = 0;
    _updatesChanged |= record.updatesSoFar > 0;
    // Comes last, because it may free the record when no timer or update shares it.
    _records.erase(std::exchange(record.address, nullptr));
}

void Scheduler::finish(Timer& timer) {
    // The timer object lives on, so `runTimers` can still make the last call after this.
    timer.finished = true;
    Record& record = *timer.record;
    std::erase(record.timers, &timer);
    if (record.timers.empty() && record.updateNumber == 0)
        forget(record);
}

} // namespace engine
