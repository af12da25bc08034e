#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <concepts>
#include <cstdint>
#include <map>
#include <set>
#include <string>

/// A launch of the app. Times are seconds since 1970.
struct SessionEvent_st {
    std::string gamerId; ///< The advertising id.
    int trackingEnabled = 1;
    std::string platform;
    std::string storeId;
    std::int64_t eventTime = 0;
    std::int64_t installTime = 0;
    int attributed = 1;
};

/// What the user's ads have earned since the last such event.
struct PurchaseEvent_st : SessionEvent_st {
    float value = 0;
    std::string currency;
};

/// Reports launches and ad revenue to Unity Ads when the install came from there, and keeps each event until it is
/// confirmed.
class UnityEventManager : public gorvan::Singleton<UnityEventManager> {
public:
    static UnityEventManager* GetUnityEventManager() { return getInstance(); }

    /// What our own server knows of the campaign. Nothing is sent while one of the three is empty.
    void SaveActData(const std::string& campaignId, const std::string& gameRid, const std::string& gameId);
    void saveInstallTime(int second);

    /// Records and sends a launch at this moment, if the advertising id is known.
    void SendSessionEventByAuto();
    /// Sends the unconfirmed launches again.
    void scanUnityEventLogSend();
    void setNewEventRecordSession(const std::string& eventTime);
    void SendSessionEvent(const SessionEvent_st* event, void* /*unused*/ = nullptr);
    std::string FormatSessionUrl(const SessionEvent_st& event) const;

    /// Adds one impression to the next revenue event.
    void UnityPurchaseEventCountEcpm(float ecpm);
    /// Starts the timer that makes a revenue event every five minutes at most, and sends them one by one.
    void scanUnityEventRevenue();
    void SendAdRevenueEvent(const PurchaseEvent_st* event, void* /*unused*/ = nullptr);
    std::string FormatAdRevenueUrl(const PurchaseEvent_st& event) const;
    /// With at most so many significant digits.
    static std::string to_string_with_precision(float value, int digits);

    // The stored logs of unconfirmed events, and the marks of those that are under way.
    void readUnityEventRecordSession();
    void saveUnityEventRecordSession() const;
    void deleteRecordAboutSession(const std::string& eventTime);
    void deleteSessionSendingRecord(const std::string& eventTime);
    void readUnityEventRecordAdRevenue();
    void saveUnityEventRecordAdRevenue() const;
    void deleteRecordAboutAdRevenue(std::int64_t eventTime);
    void deleteAdRevenueSendingRecord(std::int64_t eventTime);

    // For callers outside this repository.
    void setNewEventRecordAdRevenue(std::int64_t eventTime, float dollars);
    static void UnityS2SSendLog(const std::string& /*text*/) {}

private:
    /// By the seconds of their making.
    struct UnconfirmedEvents {
        std::multimap<std::int64_t, float> waiting; ///< With their value in dollars.
        std::multiset<std::int64_t> underWay;

        void confirm(std::int64_t second);
        void end(std::int64_t second);
    };

    void _init() override;
    void noteRevenue(std::int64_t second, float dollars);
    void onRevenueTick();
    std::string revenueLog() const;

    UnconfirmedEvents _sessions;
    UnconfirmedEvents _revenues;
};

// For callers outside this repository.
inline std::string to_string_unityonly(float value) {
    return UnityEventManager::to_string_with_precision(value, 6);
}
std::string to_string_unityonly(std::integral auto number) {
    return std::to_string(number);
}
