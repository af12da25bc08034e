#pragma once

#include "gorvan_sdk/GorVanClass/Analytics/Log/KivLogEvent.h"

#include <mutex>

namespace kivlog {

/// The records that wait in memory. Any thread.
class KivEventQueue {
public:
    void addEvent(KivLogEvent::Shared event);
    /// Leaves the whole queue in the order of the ids.
    void addEvent(EventList events);
    void clearEvents(const EventIds& ids);
    /// Takes all records out.
    EventList exportAllEvents();

    /// A copy, since other threads may go on adding.
    EventList getNowEventList() const;
    std::size_t size() const;

    // For callers outside this repository.
    void clearAll();

private:
    mutable std::mutex _listMutex;
    EventList _eventList;
};

} // namespace kivlog
