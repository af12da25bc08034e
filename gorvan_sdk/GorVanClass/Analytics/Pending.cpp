/*
 * Gives the event log and the analytics front empty bodies, so that their callers link and run
 * while nothing is recorded or sent. It defines the same kivlog functions as kivlog.cpp, so a
 * program can link only one of the two.
 */
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/kivlog.h"

using Text = const std::string&;

namespace kivlog {
// Makes isLoggingOpen false too, as that only passes this answer on.
bool confirmLoggingState() {
    return false;
}
void sendEvent(Text, const std::map<std::string, std::string>&) {}
void onPause() {}
void onResume() {}
} // namespace kivlog

namespace kivAnalytics {
using A = KivGoogleAnalytics;
void A::_init() {}
void A::onAppResume() {}
void A::onAppPause() {}
void A::onLevelStart(int) {}
void A::onLevelEnd(int, ANA_LEVEL_END_TYPE, int, int, const Properties&) {}
void A::_onKivANACustomEvent(Text, const Properties&) {}
void A::_onKivANACustomEvent(Text, const TextProperties&) {}
void A::onKivAnalyticsEventNoParam(Text) {}
void A::onKivAnalyticsEventPurchase(Text, float) {}
void A::onAdRequestEnd(const TextProperties&) {}
// The properties come by reference, and the caller gets them back unchanged.
void A::onGoogbigRequest(Properties&) {}
void A::onGoogbigResponse(Properties&) {}
void A::onAdShouldShow(ANA_AD_TYPE, Text, int) {}
void A::onInternetOKShouldShowAd(Text) {}
void A::onAdShow(Text, float, ad::AdType, Text, Text, Text) {}
void A::onAdShowFailed(ad::AdShowType, Text) {}
void A::onAdClicked(Text) {}
void A::onFacebookBannerBid(int, int) {}
void A::onGetInternalAdConfig(Text, Text) {}
void A::onDownloadInternalAd(Text, Text) {}
void A::onInternalAdInterstitialShow(Text, Text, int) {}
void A::onAdWorthCountryGot(Text) {}
} // namespace kivAnalytics
