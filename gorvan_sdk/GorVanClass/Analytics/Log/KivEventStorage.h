#pragma once

#include "gorvan_sdk/GorVanClass/Analytics/Log/KivLogEvent.h"

#include <functional>

class MMKV;

namespace kivlog {

/// Keeps the records that could not be uploaded: the newest 400, each once, oldest first.
class KivEventStorage {
public:
    /// Also holds the log's counters.
    static MMKV& store();

    /// Adds the records, on a worker.
    static void persist(EventList events);
    /// Takes all records out, on the same worker, and hands them over on the main thread.
    static void readFromFile(std::function<void(EventList)> completion);
    /// Adds the records at once, because a paused app may be killed. Gives the others, which stay stored too.
    static EventList onPausePersistAndRead(const EventList& events);
};

} // namespace kivlog
