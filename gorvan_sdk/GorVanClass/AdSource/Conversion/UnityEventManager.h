#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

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

private:
    void _init() override;
    void onRevenueTick();
    std::string revenueLog() const;

    // The unconfirmed events by their times, and those of them that are under way.
    std::vector<std::string> _sessions;
    std::vector<std::string> _sessionsInFlight;
    std::map<std::int64_t, float> _revenues;
    std::vector<std::int64_t> _revenuesInFlight;
};
