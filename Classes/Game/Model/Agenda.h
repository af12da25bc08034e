#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <vector>

/// The delayed work of a level, in an order that does not depend on the frame rate.
///
/// A task that another one adds counts its delay from the time at which that one was due, not from the frame that ran
/// it. A task from outside starts counting after the next frame, as an action does.
class Agenda {
public:
    using Task = std::function<void()>;

    void add(float seconds, Task task);
    void advance(float seconds);
    void clear();
    /// Until the last task added so far is due.
    float secondsLeft() const;
    bool isEmpty() const { return _queue.empty() && _waiting.empty(); }

private:
    /// Whole microseconds, so that sums tie alike whenever they begin.
    using Time = int64_t;
    /// By time, then by the order of adding.
    using Queue = std::map<std::pair<Time, uint64_t>, Task>;

    struct Entry {
        Time delay;
        Task task;
    };

    void enqueue(Entry entry, Time from);

    Queue _queue;
    /// Added from outside since the last frame.
    std::vector<Entry> _waiting;
    Time _now = 0;
    /// When the task that runs was due.
    std::optional<Time> _cause;
    uint64_t _added = 0;
};
