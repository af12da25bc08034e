/*
 * Translates the worth side's questions into calls on the bidder factory, the adapter factory and
 * the ad front ends. Answers leave as plain values, so callers hold no pointers into the
 * mediation.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/Mediation.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidderFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterFactory.h"

namespace ad::mediation {
namespace {

const AdFullScreenFrontEnd* fullScreenFrontEnd(AdShowType format) {
    if (format == AdShowType::Video)
        return AdUtils::shared()->getVideoUtils();
    // Null means that the format is not a full-screen one; the callers below then turn to the
    // banner or a fixed word.
    return format == AdShowType::Interstitial ? AdUtils::shared()->getInterstitialUtils() : nullptr;
}

} // namespace

bool isInitialised() {
    return AdUtils::shared()->isInitialized();
}

std::optional<Bidder> findBidder(const std::string& adKey) {
    const AdBidder* bidder = AdBidderFactory::getInstance()->getBidder(adKey);
    if (!bidder)
        return std::nullopt;
    // A copy of the moment: a price that changes later is seen only by the next call. The bidder
    // must already have its adapter.
    return Bidder{bidder->getAdapter()->getAdType(), bidder->getStatisticPrice(), bidder->getEncryptedPricePoint()};
}

std::string networkOf(const std::string& adKey) {
    const AdAdapter* unit = AdAdapterFactory::getInstance()->getAdapter(adKey);
    return unit ? unit->getPlatform() : "";
}

std::vector<Unit> unitsOf(AdShowType format) {
    const AdFrontEnd* frontEnd = fullScreenFrontEnd(format);
    std::vector<Unit> units;
    // Whatever is neither video nor interstitial gets the banner's pools, Unknown included.
    for (const AdPoolItem& item : (frontEnd ? frontEnd : AdUtils::shared()->getBannerAdUtils())->getAllPoolMap())
        units.push_back({item.adKey, item.poolName});
    return units;
}

std::string showingPage(AdShowType format, const std::string& adKey) {
    if (const auto* frontEnd = fullScreenFrontEnd(format))
        return frontEnd->pageOf(AdAdapterFactory::getInstance()->getAdapter(adKey));
    return format == AdShowType::Banner ? "banner" : "Unknown";
}

} // namespace ad::mediation
