#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloaderAdmob.h"

#include <set>

namespace ad {

/// The preload type "two_round": the pools and most bidders first; then the bidders of some platforms, against the best
/// price so far; then one auction.
class AdPreloaderTwoRound : public AdPreloaderAdmob {
public:
    /// Bidders that a cycle has moved to the second round stay there.
    void setSecondRoundPlatforms(std::set<std::string> platforms) { _secondRoundPlatforms = std::move(platforms); }

private:
    void _preloadAll() override;
    void _cbPoolPreloadFinished(const AdPool& pool) override;
    void _cbBidderRequestFinished(const AdBidder& bidder) override;
    void _prepareAuction() const override;

    void _separateRounds();
    void _prepareSecondRound();
    void _startSecondRound();

    std::set<std::string> _secondRoundPlatforms;
    AdBidderMap _secondRoundBidders;
    bool _isSecondRound = false;
    int _roundStartTime = 0;
};

} // namespace ad
