#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBiddable.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdSupply.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdCheckChain.h"

namespace ad {

/// A named place in the game at which ads of one format appear: when one may, and who may serve it.
class AdPage : public engine::Ref {
public:
    AdPage(AdCheckChain checkChain, AdPoolMap pools, AdBidderList bidders)
        : _checkChain(std::move(checkChain)), _pools(std::move(pools)), _bidders(std::move(bidders)) {}

    bool isCheckChainOK() const { return _checkChain.check(); }
    /// Whether an ad may and could be shown now.
    bool isReady() const;
    /// A bidder that has won and loaded goes before every pool. Of the pools' units only the dearest is considered, and
    /// only if the rules accept its price.
    AdBiddable getMaxPriceBiddable() const;

    // For callers outside this repository.
    bool isReadyToShowOnlyPlayWithinLevelAd() const;

private:
    const AdCheckChain _checkChain;
    const AdPoolMap _pools;
    const AdBidderList _bidders;
};

} // namespace ad
