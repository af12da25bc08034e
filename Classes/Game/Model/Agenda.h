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
    /// A change of the board may still win a level, whose loss waits for it. What only shows something must leave the
    /// board alone.
    enum class Kind { Change, Show };

    void add(float seconds, Task task, Kind kind = Kind::Change);
    void advance(float seconds);
    void clear();
    /// Until the last task added so far is due.
    float secondsLeft() const;
    /// From the task that asks until the next change is due; none when no change is under way.
    std::optional<float> secondsToNextChange() const;
    bool isEmpty() const { return _queue.empty() && _waiting.empty(); }
    /// Whether the task that runs only shows something.
    bool isShowing() const { return _cause && _kind == Kind::Show; }

private:
    /// Whole microseconds, so that sums tie alike whenever they begin.
    using Time = int64_t;

    struct Entry {
        Time delay;
        Task task;
        Kind kind;
    };
    /// By time, then by the order of adding.
    using Queue = std::map<std::pair<Time, uint64_t>, Entry>;

    void enqueue(Entry entry, Time from);

    Queue _queue;
    /// Added from outside since the last frame.
    std::vector<Entry> _waiting;
    Time _now = 0;
    /// When the task that runs was due.
    std::optional<Time> _cause;
    uint64_t _added = 0;
    /// That of the task that runs.
    Kind _kind = Kind::Change;
};
