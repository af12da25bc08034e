#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdSupply.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

namespace ad {

class AdAuction;

/// The "preload_type" of the ad configuration.
enum class AdPreloaderType { Serial, Parallel, ParallelAndAuctionByAdmob, TwoRound };

/// Drives the preloading of one format in cycles: it starts the pools, asks the bidders and has the auction run. This
/// class does all at once; its subclasses order a cycle in other ways.
class AdPreloader : public engine::Ref {
public:
    /// Of the configured type; becomes the format's preloader for as long as somebody holds it. Null for an unknown
    /// format.
    static AdPreloader* create(AdShowType format);
    /// Null until the ad configuration has been read.
    static AdPreloader* shared(AdShowType format);

    AdPreloader* init(AdAuction* auction, const AdPoolMap& pools, const AdBidderMap& bidders);

    void firstPreloadAllPool();
    /// Starts a cycle unless the rules forbid it; without a network, some minutes later.
    void preloadAllAd();
    bool isPoolPreloadFinished(const std::string& poolName) const;
    AdOffer getNowMaxPriceAd() const;
    /// "cycles ever_cycles in this run_session", as events carry it.
    std::string getOtherIdx() const;

    void sendBeforeLevelEndAdRequest() const { sendFlowEvent("BeforeLevelEndAdRequest"); }
    void sendOnPauseEvent() const { sendFlowEvent("OnPause"); }

protected:
    static constexpr const char* kAdmob = "admob";

    enum class RequestKind { Pool, Bid };

    virtual void _preloadAll();
    virtual void _cbPoolPreloadFinished(const AdPool& pool);
    virtual void _cbBidderRequestFinished(const AdBidder& bidder);
    virtual void _prepareAuction() const;

    void _updatePreloadIdx();
    /// Returns whether any is running now.
    bool _preloadPools(bool holdBackAdmob);
    void _preloadPool(const AdPool& pool);
    /// Runs the auction at once when no bidder can be asked.
    void _requestPriceAll();
    void _requestPrice(AdBidder* bidder, float floor);

    bool _isHasAdmobBid() const { return _bidders.contains(kAdmob); }
    /// Whether the pool "admob" is only the fallback of a bid. That takes a bidder that answers when asked.
    bool _isAdmobPoolFallback() const;
    bool _isAllPoolPreloadFinish() const;
    static bool _isAnyRequesting(const AdBidderMap& bidders);

    /// The three events that close the pools' part of a cycle.
    void _sendPoolEvents() const;
    void _sendRequestTime(RequestKind kind) const;

    AdShowType _format = AdShowType::Unknown;
    AdPoolMap _pools;
    AdBidderMap _bidders;
    engine::RefPtr<AdAuction> _auction;

private:
    void _sendRequestStart() const;
    void _sendRequestEnd() const;
    void _sendCurrentPoolInfo() const;
    void sendFlowEvent(const std::string& name) const;

    int _preloadIdx = 0;
    int _launchPreloadCount = 0;
    int _poolStartTime = 0;
    int _priceStartTime = 0;
};

} // namespace ad
