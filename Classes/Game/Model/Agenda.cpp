#include "Classes/Game/Model/Agenda.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

int64_t microsecondsOf(float seconds) {
    return std::llround(std::max(seconds, 0.0f) * 1e6);
}

} // namespace

void Agenda::add(Kind kind, float seconds, Task task) {
    Entry entry{kind, microsecondsOf(seconds), std::move(task)};
    if (!_cause)
        return _waiting.push_back(std::move(entry));
    // What a hurried rule shows is seen from now on, as its actions are.
    enqueue(std::move(entry), kind == Kind::Rule ? *_cause : std::min(*_cause, _now));
}

void Agenda::advance(float seconds) {
    _now += microsecondsOf(seconds);
    admitWaiting();
    while (!_shows.empty() || !_rules.empty()) {
        const bool showIsNext = _rules.empty() || (!_shows.empty() && _shows.begin()->first < _rules.begin()->first);
        Queue& next = showIsNext ? _shows : _rules;
        if (next.begin()->first.first > _now)
            return;
        runFirstOf(next);
    }
}

void Agenda::catchUp() {
    admitWaiting();
    while (!_rules.empty())
        runFirstOf(_rules);
}

void Agenda::clear() {
    _shows.clear();
    _rules.clear();
    _waiting.clear();
}

float Agenda::secondsLeft() const {
    Time last = 0;
    for (const Queue* queue : {&_shows, &_rules})
        last = std::max(last, queue->empty() ? 0 : queue->rbegin()->first.first);
    for (const Entry& entry : _waiting)
        last = std::max(last, _now + entry.delay);
    return static_cast<float>(std::max<Time>(last - _now, 0) / 1e6);
}

void Agenda::enqueue(Entry entry, Time from) {
    (entry.kind == Kind::Rule ? _rules : _shows)
        .emplace(std::pair(from + entry.delay, _added++), std::move(entry.task));
}

void Agenda::admitWaiting() {
    for (Entry& entry : _waiting)
        enqueue(std::move(entry), _now);
    _waiting.clear();
}

void Agenda::runFirstOf(Queue& queue) {
    const auto first = queue.extract(queue.begin());
    const auto outer = std::exchange(_cause, first.key().first);
    first.mapped()();
    _cause = outer;
}
