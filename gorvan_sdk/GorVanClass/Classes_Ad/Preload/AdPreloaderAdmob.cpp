#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloaderAdmob.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdAuction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <algorithm>

namespace ad {

bool AdPreloaderAdmob::startEverything() {
    if (!GorvanTool::isMemorySafe())
        return false;
    _updatePreloadIdx();
    _preloadPools(false);
    if (!_bidders.empty())
        _requestPriceAll();
    return true;
}

void AdPreloaderAdmob::reportWhenPoolsAreDone() const {
    if (_isAllPoolPreloadFinish())
        _sendPoolEvents();
}

void AdPreloaderAdmob::reportWhenBiddersAreDone() const {
    if (!_isAnyRequesting(_bidders))
        _sendRequestTime(RequestKind::Bid);
}

void AdPreloaderAdmob::_cbPoolPreloadFinished(const AdPool&) {
    reportWhenPoolsAreDone();
    _prepareAuction();
}

void AdPreloaderAdmob::_cbBidderRequestFinished(const AdBidder&) {
    reportWhenBiddersAreDone();
    _prepareAuction();
}

void AdPreloaderAdmob::_prepareAuction() const {
    if (_isHasAdmobAds() ? _isAdmobAdsCompleteLoad() : !_isAnyRequesting(_bidders) && _isAllPoolPreloadFinish())
        _auction->doAuction();
}

bool AdPreloaderAdmob::_isBidRequestPriceCompleted(const std::string& platform) const {
    const auto found = _bidders.find(platform);
    return found == _bidders.end() || std::ranges::any_of(found->second, [](const AdBidder* bidder) {
               return bidder->getState() != AdBidderState::REQUETING_PRICE;
           });
}

} // namespace ad
