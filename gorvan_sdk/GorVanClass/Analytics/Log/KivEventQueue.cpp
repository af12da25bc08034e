/*
 * Guards one list with one mutex, which each method holds for its whole length, so no caller sees
 * a half-made change.
 */
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivEventQueue.h"

#include <utility>

namespace kivlog {

void KivEventQueue::addEvent(KivLogEvent::Shared event) {
    const std::lock_guard lock(_listMutex);
    _eventList.push_back(std::move(event));
}

void KivEventQueue::addEvent(EventList events) {
    const std::lock_guard lock(_listMutex);
    _eventList.splice(_eventList.end(), events);
    // Stored records are often older than the queued ones, so appending alone would break the
    // order.
    _eventList.sort([](const auto& one, const auto& other) { return *one < *other; });
}

void KivEventQueue::clearEvents(const EventIds& ids) {
    const std::lock_guard lock(_listMutex);
    _eventList.remove_if([&](const auto& event) { return ids.contains(event->id()); });
}

void KivEventQueue::clearAll() {
    const std::lock_guard lock(_listMutex);
    _eventList.clear();
}

EventList KivEventQueue::exportAllEvents() {
    const std::lock_guard lock(_listMutex);
    // Taken and emptied under one lock: a record added meanwhile is either exported or still
    // queued, never lost.
    return std::exchange(_eventList, {});
}

EventList KivEventQueue::getNowEventList() const {
    const std::lock_guard lock(_listMutex);
    return _eventList;
}

std::size_t KivEventQueue::size() const {
    const std::lock_guard lock(_listMutex);
    return _eventList.size();
}

} // namespace kivlog
