#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <vector>

/// The delayed work of a level, in an order that depends neither on the frame rate nor on the player's pace.
///
/// A task that another one adds counts its delay from the time at which that one was due, not from the frame that ran
/// it. A task from outside starts counting after the next frame, as an action does.
class Agenda {
public:
    using Task = std::function<void()>;

    enum class Kind {
        /// Decides nothing, and always waits for its time.
        Show,
        /// Bears on the game, and may be hurried by `catchUp`.
        Rule,
    };

    void add(Kind kind, float seconds, Task task);
    void advance(float seconds);
    /// Runs all rules now, and those that they add, in the order that time would have run them.
    void catchUp();
    void clear();
    /// Until the last task added so far is due.
    float secondsLeft() const;
    bool isEmpty() const { return _shows.empty() && _rules.empty() && _waiting.empty(); }

private:
    /// Whole microseconds, so that sums tie alike whenever they begin.
    using Time = int64_t;
    /// By time, then by the order of adding.
    using Queue = std::map<std::pair<Time, uint64_t>, Task>;

    struct Entry {
        Kind kind;
        Time delay;
        Task task;
    };

    void enqueue(Entry entry, Time from);
    void admitWaiting();
    void runFirstOf(Queue& queue);

    Queue _shows;
    Queue _rules;
    /// Added from outside since the last frame.
    std::vector<Entry> _waiting;
    Time _now = 0;
    /// When the task that runs was due.
    std::optional<Time> _cause;
    uint64_t _added = 0;
};
