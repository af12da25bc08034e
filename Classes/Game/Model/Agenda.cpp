/*
 * Runs delayed tasks in order of due time, and of adding where times tie. Entries from outside
 * wait in _waiting until the next advance() gives them a start time; those added by a running task
 * go straight into the queue, measured from _cause.
 */
#include "Classes/Game/Model/Agenda.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

int64_t microsecondsOf(float seconds) {
    return std::llround(std::max(seconds, 0.0f) * 1e6);
}

} // namespace

void Agenda::add(float seconds, Task task, Kind kind) {
    Entry entry{microsecondsOf(seconds), std::move(task), kind};
    if (_cause)
        enqueue(std::move(entry), *_cause);
    else
        _waiting.push_back(std::move(entry));
}

void Agenda::advance(float seconds) {
    _now += microsecondsOf(seconds);
    for (Entry& entry : std::exchange(_waiting, {}))
        enqueue(std::move(entry), _now);
    while (!_queue.empty() && _queue.begin()->first.first <= _now) {
        // Taken out before it runs, as the task may add entries or clear the queue.
        const auto first = _queue.extract(_queue.begin());
        // A task due at 1.0 s that adds one with a delay of 0.5 s makes it due at 1.5 s, and a
        // frame that reached 1.6 s still runs both.
        _cause = first.key().first;
        _kind = first.mapped().kind;
        first.mapped().task();
    }
    _cause.reset();
}

void Agenda::clear() {
    _queue.clear();
    _waiting.clear();
}

float Agenda::secondsLeft() const {
    Time last = _queue.empty() ? 0 : _queue.rbegin()->first.first;
    for (const Entry& entry : _waiting)
        last = std::max(last, _now + entry.delay);
    return static_cast<float>(std::max<Time>(last - _now, 0) / 1e6);
}

std::optional<float> Agenda::secondsToNextChange() const {
    const auto next = std::ranges::find(_queue, Kind::Change, [](const auto& item) { return item.second.kind; });
    if (next == _queue.end())
        return std::nullopt;
    return static_cast<float>((next->first.first - _cause.value_or(_now)) / 1e6);
}

void Agenda::enqueue(Entry entry, Time from) {
    const Time due = from + entry.delay;
    _queue.emplace(std::pair(due, _added++), std::move(entry));
}
