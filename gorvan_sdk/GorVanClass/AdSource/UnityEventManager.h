#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <cstdint>
#include <string>

struct SessionEvent_st {
    std::string gamerId;
    int trackingEnabled = 1;
    std::string platform;
    std::string storeId;
    std::int64_t eventTime = 0;
    std::int64_t installTime = 0;
    int attributed = 1;
};

/// Reports conversions to the ad network. Switched off: it sends nothing.
class UnityEventManager : public gorvan::Singleton<UnityEventManager> {
public:
    static UnityEventManager* GetUnityEventManager() { return getInstance(); }
    void setNewEventRecordSession(const std::string& /*eventTime*/) {}
    void SendSessionEvent(const SessionEvent_st* /*event*/, void* /*context*/) {}
    void UnityS2SSendLog(const std::string& /*text*/) {}
    void scanUnityEventRevenue() {}
    void scanUnityEventLogSend() {}
};
