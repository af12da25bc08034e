/*
 * Finds the best ad a page can show at this moment. Ready bidders are compared first, and the
 * pools are searched only when there are none; isReady adds the page's conditions to that search.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdPage.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdAuction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"

namespace ad {
namespace {

AdBiddable dearestOf(std::vector<AdBiddable> biddables) {
    AdAuction::sortPrice(biddables);
    return biddables.empty() ? AdBiddable() : biddables.front();
}

} // namespace

bool AdPage::isReady() const {
    return isCheckChainOK() && getMaxPriceBiddable().getAdapter();
}

AdBiddable AdPage::getMaxPriceBiddable() const {
    std::vector<AdBiddable> winners;
    for (AdBidder* bidder : _bidders)
        if (bidder->getState() == AdBidderState::AD_READY && bidder->getAdapter()->isReady())
            winners.emplace_back(bidder);
    if (!winners.empty())
        return dearestOf(std::move(winners));

    const AdBiddable unit = dearestOf(AdAuction::poolsToBiddables(_pools, true));
    // A dearest unit of 0.8 against a bound of 1.0 gives an empty result, and cheaper units are
    // not tried.
    return unit.getRealPrice() >= unit.getBoundPrice() ? unit : AdBiddable();
}

bool AdPage::isReadyToShowOnlyPlayWithinLevelAd() const {
    const AdBidder* bidder = getMaxPriceBiddable().getBidder();
    return bidder && bidder->isOnlyWithinLevel();
}

} // namespace ad
