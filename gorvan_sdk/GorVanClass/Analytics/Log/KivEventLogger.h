#pragma once

#include "gorvan_sdk/GorVanClass/Analytics/Log/KivEventQueue.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace kivlog {

/// Queues records and decides when they are flushed: at 20 of them, every minute, at pause and resume, and when told.
/// A flush uploads all that is queued or stored; without network or token it stores the queue. One runs at a time.
class KivEventLogger : public gorvan::Singleton<KivEventLogger> {
public:
    // Any thread.
    void trackEvent(const std::string& name, const std::map<std::string, std::string>& properties = {});
    void trackFirebaseEvent(const std::string& name, const engine::Json::Object& properties);

    // Main thread.
    void forcedFlush() { _prepareToFlush(); }
    void onResume();
    void onPause();

    // What the uploader makes of a reply.
    /// Drops these records from queue and store. The store's other records move into the queue.
    void deleteEvents(const EventIds& ids);
    void saveEventsToFile();
    void endFlush() { _isFlushing = false; }

    // For callers outside this repository.
    /// Forgets the queued records. The logger itself stays, since a reply may be on its way to it.
    static void DestoryInstance() { getInstance()->_eventQueue.clearAll(); }

private:
    void _init() override;
    void track(KivLogEvent::Shared event);
    static bool _checkIsCanSend();
    void postFlush();
    void _prepareToFlush();
    void _flush(EventList stored);

    KivEventQueue _eventQueue;
    bool _isFlushing = false; ///< Belongs to the main thread.
};

} // namespace kivlog
