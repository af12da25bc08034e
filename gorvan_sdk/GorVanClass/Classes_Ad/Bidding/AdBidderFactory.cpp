/*
 * Maps a platform and a format to an ad kind, then builds one bidder per ad id on top of a unit
 * from AdAdapterFactory. The platforms admob, facebook and amazon get a server bidder, which is
 * also registered with AdServerBidPreloader so that its passes ask it; other platforms get a plain
 * AdBidder. The bidder map owns the result, and callers receive raw pointers to what it holds.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidderFactory.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidAmazon.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidFacebook.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidGoogle.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/PerFormat.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterFactory.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

using namespace engine;

namespace ad {
namespace {

const gorvan::NameTable<PerFormat<AdType>> kBidderKinds{
    {"facebook", {AdType_Banner_Facebook_Bid, AdType_Interstitial_Facebook_Bid, AdType_Video_Facebook_Bid}},
    {"pangle", {AdType_Banner_Pangle_Bid, AdType_Interstitial_Pangle_Bid, AdType_Video_Pangle_Bid}},
    {"admob", {AdType_Banner_Admob_Bid, AdType_Interstitial_Admob_Bid, AdType_Video_Admob_Bid}},
    {"inmobi", {AdType_Banner_Inmobi_Bid, AdType_Interstitial_Inmobi_Bid, AdType_Video_Inmobi_Bid}},
    {"mintegral", {AdType_Banner_Mintegral_Bid, AdType_Interstitial_Mintegral_Bid, AdType_Video_Mintegral_Bid}},
    {"bigo", {AdType_Banner_Bigo_Bid, AdType_Interstitial_Bigo_Bid, AdType_Video_Bigo_Bid}},
    {"chartboost", {AdType_Banner_Chartboost_Bid, AdType_Interstitial_Chartboost_Bid, AdType_Video_Chartboost_Bid}},
    {"amazon", {AdType_Banner_Amazon_Bid, AdType_Interstitial_Amazon_Bid, AdType_Unknown}},
    {"ironsource", {AdType_Banner_IronSource_Bid, AdType_Interstitial_IronSource_Bid, AdType_Video_IronSource_Bid}},
    {"applovin", {AdType_Banner_Applovin_MAX, AdType_Interstitial_Applovin_MAX, AdType_Video_Applovin_MAX}},
};

/// Null for a platform that bids on the device.
RefPtr<AdServerBidder> getOrCreateServerBid(const std::string& platform, AdAdapter* unit) {
    // AdServerBidPreloader::addPointToArray sorts points by these same three names, so a server
    // bidder for a further platform needs a branch there too, or its points are dropped.
    if (platform == "admob")
        return makeRef<AdServerBidGoogle>(unit);
    if (platform == "facebook")
        return makeRef<AdServerBidFacebook>(unit);
    if (platform == "amazon")
        return makeRef<AdServerBidAmazon>(unit);
    return nullptr;
}

} // namespace

AdType AdBidderFactory::adTypeForPlatform(AdShowType format, const std::string& platform) {
    const auto kinds = kBidderKinds.find(platform);
    QZASSERT(kinds.has_value(), "找不到平台: " + platform);
    const AdType* kind = kinds ? kinds->find(format) : nullptr;
    // An unknown platform ends here too, when the assertion above lets the run go on.
    if (!kind)
        return AdType_Unknown;
    // Amazon's video cell is the one that holds AdType_Unknown, so a known platform can still
    // yield it; "amazon" with Interstitial gives AdType_Interstitial_Amazon_Bid.
    QZASSERT(*kind != AdType_Unknown, "amazon 没有VIDEO, 请检查配置文件");
    return *kind;
}

AdBidder* AdBidderFactory::getBidder(const std::string& adId) const {
    const auto found = _bidders.find(adId);
    return found == _bidders.end() ? nullptr : found->second.get();
}

AdBidder* AdBidderFactory::getOrCreateAdapter(AdShowType format, const std::string& platform, const std::string& adId) {
    // The id alone decides: for a known id the format and platform are ignored, and the bidder
    // made first is returned.
    if (AdBidder* known = getBidder(adId))
        return known;
    AdAdapter* unit = AdAdapterFactory::getInstance()->getOrCreateBidderAdapter(adTypeForPlatform(format, platform),
                                                                                adId, adId, platform);
    if (const RefPtr<AdServerBidder> bidder = getOrCreateServerBid(platform, unit)) {
        AdServerBidPreloader::getInstance()->addAdServerBidder(bidder);
        return _bidders[adId] = bidder;
    }
    return _bidders[adId] = makeRef<AdBidder>(unit);
}

} // namespace ad
