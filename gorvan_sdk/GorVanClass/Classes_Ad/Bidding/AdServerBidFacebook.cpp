/*
 * Supplies the facebook steps of a server bid: getting a token, packing the unit's point and
 * taking over a won result. The first token packed is offered to AdServerBidPreloader, and later
 * calls of `requestToken` reuse it instead of asking again. The result sets the ratio by which
 * `getConvertedPrice` scales the price, and the notice URLs are filled in from `_bidNurl` and
 * `_bidLurl`.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidFacebook.h"

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"

#include <cmath>

using namespace engine;

namespace ad {
namespace {

constexpr float kTokenDelay = 0.1f;
constexpr const char* kPhase = "auction";

const std::map<AdShowType, std::string> kFormatNames{{AdShowType::Banner, "banner"},
                                                     {AdShowType::Interstitial, "interstitial"},
                                                     {AdShowType::Video, "rewarded_video"},
                                                     {AdShowType::Unknown, "Unknown"}};

} // namespace

// Never at once: the pass would end before the other bidders have been asked.
void AdServerBidFacebook::requestToken() {
    // The token is read now, not when the delay ends, so one that another unit gets within these
    // 0.1 seconds is not used by this call.
    const auto answer = [this, token = AdServerBidPreloader::getInstance()->getMetaBuyerUid()](float) {
        if (token.empty())
            AdServerBidder::requestToken();
        else
            gotServerBidToken(token);
    };
    Scheduler::getInstance()->schedule(this, "server_bid_got_token_finished", answer, Timing::once(kTokenDelay));
}

Json::Object AdServerBidFacebook::_packagingPoint(const std::string& token) {
    AdServerBidPreloader::getInstance()->offerMetaBuyerUid(token);
    const AdShowType format = getAdShowType();
    const float floor =
        AdWorthUtils::getInstance()->getFacebookBoundPrice(_unit->getAdType(), format, _unit->getAdId());
    return {
        {"placement_id", _unit->getAdId()},
        {"ad_format", kFormatNames.at(format)},
        {"meta_bound_price", floor},
        {"repeated_request", isRepeatedRequest()},
    };
}

void AdServerBidFacebook::_handleServerAuctionWin(float price, const Json& result) {
    const Json& ratio = result["price_ratio"];
    // A missing, non-numeric or non-finite ratio counts as 1, which ranks the bid at its full
    // price; a price of 2.0 with a ratio of 0.8 ranks as 1.6. It is set before the base class
    // takes the win, so that the previous bid's ratio is not applied to this one.
    _priceRatio = ratio.isNumber() && std::isfinite(ratio.asFloat()) ? ratio.asFloat() : 1;
    readMarkupAndNotices(result);
    AdServerBidder::_handleServerAuctionWin(price, result);
}

std::string AdServerBidFacebook::_makeFacebookNotifyWinUrl() const {
    // The win notice carries the bidder's own `_price`, the loss notice `_noticePrice`.
    return filledIn(_bidNurl, {{NOTIFY_AUCTION_PRICE_STR, std::to_string(_price)}, {NOTIFY_PHASE_STR, kPhase}});
}

std::string AdServerBidFacebook::_makeFacebookNotifyLostUrl(float price) const {
    return filledIn(_bidLurl, {{NOTIFY_AUCTION_LOSS_STR, kOutbid},
                               {NOTIFY_AUCTION_PRICE_STR, std::to_string(price)},
                               {NOTIFY_PHASE_STR, kPhase}});
}

} // namespace ad
