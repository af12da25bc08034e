#pragma once

#include "gorvan_sdk/GorVanClass/Analytics/Log/KivLogEvent.h"

namespace kivlog {

/// Uploads a batch to the cloud logging service, tells the logger what becomes of it, and reports both as events.
class KivLogRequestHandle {
public:
    static void initInSingleThread();
    /// Main thread. The reply ends the logger's flush.
    static void sendEvent(const EventList& batch);
};

} // namespace kivlog
