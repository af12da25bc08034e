#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/RequestInfo.h"

namespace ad {

class AdAdapter;
class AdBiddable;

/// The steps of units and bidders, numbered as the reports carry them.
enum class AdFlowLogState {
    Reset = 0,
    PriceRequested = 1,
    PriceReady = 2,
    PriceError = 3,
    Loading = 4,
    Loaded = 5,
    LoadFailed = 6,
    PriceTimeout = 7,
    LatePrice = 8,
    LoadTimeout = 9,
    LateLoad = 10,
    Paused = 11,
    Shown = 12,
    Closed = 14,
    Unavailable = 15,
};

/// A bounded trace, in short coded texts, of what one format's units, bidders, auctions and pools did. Analytics events
/// carry it.
class AdFlowLogHandle {
public:
    using Properties = std::map<std::string, std::string>;

    /// Never null; an unknown format shares the videos' log.
    static AdFlowLogHandle* share(AdShowType format);
    static void setFlowLogMode(bool on) { _isLog = on; }
    static void setAdRequestLogMode(bool on) { _isRequest = on; }

    void addAdStateInfo(const std::string& adKey, AdType kind, AdFlowLogState state);
    void addAuctionResult(const std::vector<AdBiddable>& participants);
    void addServerBidLossAuctionResult(const AdAdapter* unit, float price);
    /// The entries, packed into at most six texts that fit an event's property.
    std::vector<std::string> getAdFlowInfo(bool clear);
    /// Adds those texts as "flow_0", "flow_1" and so on.
    void getAdFlowInfo(engine::Json::Object& properties, int maxChunks, bool clear);
    void clearInfo() { _entries.clear(); }

    /// Replaces the pool's previous pass.
    void addAdPoolRequestStrategy(const std::string& poolName, RequestInfo info);
    Properties getAdRequestInfos() const;

    void addPoolRequestTime(const std::string& platform, const std::string& adKey, int seconds, bool success);
    void addRequestPriceRequestTime(const std::string& platform, const std::string& adKey, int seconds, bool success);
    /// Each hands over what has been collected, and starts anew.
    Properties getPoolRequestTimeInfo();
    Properties getRequestPriceRequestTimeInfo();

    // For callers outside this repository.
    RequestInfo getAdPlatformRequestInfo(const std::string& poolName) const;

private:
    bool hasRoom() const;

    static inline bool _isLog = false;
    static inline bool _isRequest = false;

    std::vector<std::string> _entries;
    std::map<std::string, RequestInfo> _requestInfos;
    Properties _poolRequestTimes;
    Properties _bidRequestTimes;
};

} // namespace ad
