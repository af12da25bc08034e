#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloader.h"

namespace ad {

/// The preload type "parallel_and_auction_by_admob": everything starts at once, and the auction runs as soon as AdMob
/// is done, whatever the others are doing.
class AdPreloaderAdmob : public AdPreloader {
protected:
    /// False, with nothing started, when memory is short.
    bool startEverything();
    void reportWhenPoolsAreDone() const;
    void reportWhenBiddersAreDone() const;

private:
    void _preloadAll() override { startEverything(); }
    void _cbPoolPreloadFinished(const AdPool& pool) override;
    void _cbBidderRequestFinished(const AdBidder& bidder) override;
    void _prepareAuction() const override;

    bool _isHasAdmobAds() const { return _pools.contains(kAdmob) || _isHasAdmobBid(); }
    bool _isAdmobAdsCompleteLoad() const {
        return isPoolPreloadFinished(kAdmob) && _isBidRequestPriceCompleted(kAdmob);
    }
    /// One answer is enough.
    bool _isBidRequestPriceCompleted(const std::string& platform) const;
};

} // namespace ad
