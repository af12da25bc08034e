/*
 * Records one shown ad in the user's books and reports it to the analytics services.
 * hasDisplayPlacement() looks up the price and hands over to hasDisplayPlacementWithPrice(), which
 * first brings the price into range, then adds it to the user's totals, and only after that tells
 * the statistics, the worth events and the outside services. The same corrected price goes to all
 * of them, so their figures can be compared.
 */
#include "engine/base/Clock.h"
#include "engine/net/HttpClient.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/Mediation.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Config/Deployment.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"

using namespace engine;

namespace ad {
namespace {

// The text is passed on unchanged. No callback is set, so a failed post is not repeated from here.
void _sendFacebookEncrptedCPMToKivServer(const std::string& encryptedCpm) {
    const std::string& host = gorvan::Deployment::getInstance()->cpmLogHost;
    if (host.empty())
        return;
    const Json body = Json::Object{{"cpm", encryptedCpm},
                                   {"local_time", Clock::now()},
                                   {"pkg", GorvanPlatform::getPackageName()},
                                   {"uuid", GorvanFile::getInstance()->getRandomUUID()}};
    HttpClient::getInstance()->send({.method = HttpRequest::Method::Post,
                                     .url = host + "/favr.log",
                                     .headers = {"Content-Type: application/json"},
                                     .body = body.dump(Json::Layout::Spaced)});
}

// The mediator is judged by `adTypeName`, the network by `adType`, with the name standing in when
// that type has no word. Callers must therefore pass both.
void sendAdjustRevenue(const std::string& adKey, AdType adType, const std::string& adTypeName, float price) {
    // That mediator reports its own revenue.
    if (getAdPlatform(findAdType(adTypeName).value_or(AdType_Unknown)) == kPlatformApplovinMax)
        return;
    GorvanPlatform::sendAdjustAdRevenue(price, getAdNetworkWord(adType).value_or(adTypeName), adKey, "");
}

} // namespace

void AdWorthUtils::hasDisplayPlacement(const std::string& adKey, AdType adType, const std::string& adTypeName) {
    hasDisplayPlacementWithPrice(adKey, adType, adTypeName, findEcpm(adKey).value_or(0));
}

// The one way into the books. Those further down read what those before them have counted.
void AdWorthUtils::hasDisplayPlacementWithPrice(const std::string& adKey, AdType adType, const std::string& adTypeName,
                                                float price) {
    // isPrice() is false for NaN and for anything beyond a million either way. The show still
    // counts, but at no worth: 2,000,000 and -999 both become 0.
    if (!isPrice(price) || price < 0)
        price = 0;
    AdWorthDataUtils::getInstance()->addUserTotalAdWorthForAdType(adKey, price);
    const std::string page = getAdShowTimingString(adKey);
    const auto bidder = mediation::findBidder(adKey);
    if (bidder && isAdTypeFacebookAd(bidder->adType) && !bidder->encryptedCpm.empty())
        _sendFacebookEncrptedCPMToKivServer(bidder->encryptedCpm);

    GorvanAdStatistics::getInstance()->recordAdShow(adKey, bidder.has_value(), price);
    // An id that is not registered has no known format here and is left out of the launch count.
    if (const AdIdInfo* info = AdWorthStatistic::getInstance()->getAdIdInfo(adKey))
        GorvanUserData::getInstance()->incrementLaunchAdShowCount(info->showType);
    event::AdWorthEventDataUtils::getInstance()->addAdShowInfoInMins(adType, price);

    auto* analytics = kivAnalytics::KivGoogleAnalytics::getInstance();
    // For a key without network info, the brackets add an empty text to the map and pass that on.
    analytics->onAdShow(adKey, price, adType, adTypeName, page, _networkInfos[adKey]);
    analytics->setPrice(price);
    GorvanPlatform::sendFirebaseOnAdShowEvent(mediation::networkOf(adKey), getAdshowTypeString(adType), page, price);
    sendAdjustRevenue(adKey, adType, adTypeName, price);
}

std::string AdWorthUtils::getAdShowTimingString(const std::string& adKey) const {
    // False keeps the format of house ads, which have a page too. A key that is neither registered
    // nor a bidder's stays Unknown, and showingPage() then answers "Unknown".
    AdShowType format = AdWorthStatistic::getInstance()->adInterstitialAdWorthType(adKey, false);
    if (const auto bidder = mediation::findBidder(adKey); bidder && format == AdShowType::Unknown)
        format = getAdShowTypeByAdType(bidder->adType);
    return mediation::showingPage(format, adKey);
}

} // namespace ad
