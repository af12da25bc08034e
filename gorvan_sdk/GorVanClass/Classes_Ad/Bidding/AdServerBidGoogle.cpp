/*
 * Packs an admob unit's point for the server request and takes over a won result. The unit's token
 * travels inside the point, next to an id generated for each packing. The two URL methods later
 * fill the price they are given into the notice templates `_bidNurl` and `_bidLurl`.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidGoogle.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/GBidRequestIdentifierGenerator.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using namespace engine;

namespace ad {
namespace {

// Holds Unknown too, because `_packagingPoint` looks the format up with `at`, which throws for a
// missing key.
const std::map<AdShowType, int> kShowType2GbType{
    {AdShowType::Banner, 4}, {AdShowType::Interstitial, 1}, {AdShowType::Video, 3}, {AdShowType::Unknown, 999}};

} // namespace

Json::Object AdServerBidGoogle::_packagingPoint(const std::string& token) {
    const AdShowType format = getAdShowType();
    Json::Object impression{{"tagid", _unit->getAdId()}};
    // For the other formats the `imp` entry is the tag id alone.
    if (format == AdShowType::Banner)
        impression["banner"] = Json::Object{{"w", 320}, {"h", 50}};
    return {
        {"points_index", 0},
        {"isReuseInPool", true},
        {"id", GBidRequestIdentifierGenerator::generateIdentifier(format)},
        {"ad_type", kShowType2GbType.at(format)},
        {"ext", Json::Object{{"gdem_signals", token}}},
        {"imp", Json::Array{impression}},
        {"test", 0},
        {"timestamp_gen", GorvanTool::getCurTimeSec()},
        {"timing", static_cast<int>(_requestTiming)},
        {"repeated_request", isRepeatedRequest()},
    };
}

void AdServerBidGoogle::_handleServerAuctionWin(float price, const Json& result) {
    // Read before the base call, so that this bid's markup and notices are in place when its price
    // is taken.
    readMarkupAndNotices(result);
    updateAdFlowState(AdFlowLogState::PriceRequested);
    AdServerBidder::_handleServerAuctionWin(price, result);
}

std::string AdServerBidGoogle::_makeAdmobNotifyWinUrl(float price) const {
    return filledIn(_bidNurl, {{NOTIFY_AUCTION_MIN_TO_WIN_STR, std::to_string(price)}});
}

std::string AdServerBidGoogle::_makeAdmobNotifyLostUrl(float price) const {
    return filledIn(_bidLurl, {{NOTIFY_AUCTION_LOSS_STR, kOutbid}, {NOTIFY_AUCTION_PRICE_STR, std::to_string(price)}});
}

} // namespace ad
