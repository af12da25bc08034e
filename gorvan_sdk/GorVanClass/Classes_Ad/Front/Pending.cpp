// Bodies that let the other services link until the mediation has its own.

#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdAuction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidderFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdTimeCountUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsDisabledProxy.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"

namespace ad {

// Takes precedence over the substitute while set; installing null brings the substitute back. The
// earlier object is not deleted, so its owner remains responsible for it.
static AdUtils* installed = nullptr;
AdUtils* AdUtils::shared() {
    // Built on the first call, even when another system is installed, and never deleted. `real`
    // has to come first because the substitute is constructed with a reference to it.
    static auto* real = new AdUtils;
    static auto* substitute = new AdUtilsDisabledProxy(*real);
    return installed ? installed : substitute;
}
void AdUtils::install(AdUtils* adSystem) {
    installed = adSystem;
}
// Compares part by part as numbers: "1.10" meets "1.9" because 10 is not less than 9, though as
// text it would sort lower. Equal versions pass.
bool AdUtils::compareWithMinVersion(const std::string& version, const std::string& minimum) {
    const auto parts = split1(version, ".");
    auto least = split1(minimum, ".");
    // Only as many parts as the version has are compared, so "1.2" against "1.2.5" compares 1.2
    // with 1.2.
    least.resize(parts.size());
    return !std::ranges::lexicographical_compare(parts, least, {}, string2Int, string2Int);
}
AdUtils::AdUtils() : _isAdSystemOn(false) {}
void AdUtils::passGDPRCheck() {}
void AdUtils::initWithGDPRSkip(bool) {}
void AdUtils::remoteConfigUpdateCompleted() {}
void AdUtils::enableAdSystem(bool) {}
void AdUtils::disableAdSystem(bool) {}
void AdUtils::onPause() {}
void AdUtils::onResume() {}
void AdUtils::preloadAllAdWithPageCheckFalse() {}
void AdUtils::setMuteAd(bool) {}
// Negative for every format, so a caller can tell it from a price of zero.
float AdUtils::getAvgPriceOfAdShow(AdShowType, int) {
    return -1;
}
float AdUtils::getCurrentMaxReadyPrice(AdShowType, const std::string&) {
    return -1;
}
// Zero here, but -1 from `AdUtils::getCurrentMaxReadyPrice`: a test for a negative price tells
// them apart.
float AdFrontEnd::getMaxReadyPrice(const std::string&) const {
    return 0;
}
void AdUtilsInterstitial::show(const std::string&, ResultCallback) {}
void AdUtilsInterstitial::show(const std::string& page, std::function<void()> done) {
    // The lambda takes a result, so it fits only the `ResultCallback` overload and the call cannot
    // recurse. That overload drops its callback here, so `done` does not run either.
    show(page, [done](const InterstitialShowResult&) {
        if (done)
            done();
    });
}
void AdUtilsInterstitial::onIntersitialAdShown(AdAdapter*) {}
void AdUtilsInterstitial::onIntersitialAdShowFailed(const std::string&) {}
void AdUtilsInterstitial::onIntersitialAdClosed(AdAdapter*) {}
void AdUtilsInterstitial::onIntersitialAdClicked(AdAdapter*) {}
bool AdUtilsVideo::hasVideo(const std::string&) {
    return false;
}
void AdUtilsVideo::showVideo(const std::string&, Callback, Callback) {}
void AdUtilsVideo::onVideoAdShown(AdAdapter*) {}
void AdUtilsVideo::onVideoAdRewardGot(AdAdapter*) {}
void AdUtilsVideo::onVideoAdRewardCanceled(AdAdapter*) {}
void AdUtilsVideo::onVideoAdClosed(AdAdapter*) {}
void AdUtilsVideo::onVideoAdClicked(AdAdapter*) {}
void AdUtilsBanner::visibleShow() {}
void AdUtilsBanner::visibleHide() {}
void AdUtilsBanner::_setShow() {}
void AdUtilsBanner::_setHide() {}
void AdUtilsBanner::onLevelStartCheckIsShowOnlyInLevelReady() {}
void AdUtilsBanner::setRefreshFacebook(bool) {}
float AdUtilsBanner::getMaxReadyPrice(const std::string&) const {
    return 0;
}
void AdUtilsBanner::onBannerAdReadyToShow() {}
void AdUtilsBanner::onBannerAdShown(AdAdapter*) {}
void AdConfig::initAdConfig() {}
void AdConfig::configDownloadCompletedCallback(int, bool) {}
bool AdConfig::shouldShowGDPR() {
    return false;
}
void AdConfig::initGDPR() {}
void AdConfig::autoCheckPrivacyBanner(int) {}
void AdConfig::manualShowGDPRBanner() {}
void AdTimeCountUtils::onAppPause() {}
void AdTimeCountUtils::onAppResume() {}
// Stays zero whatever happens in between, as the pause and resume calls record nothing.
std::int64_t AdTimeCountUtils::getInGameTimeTotalNow() {
    return 0;
}
void AdTimeCountUtils::countLevelStartTime() {}
// The format is ignored: all formats share one log. It is never null, and the pool code calls it
// without a check.
AdFlowLogHandle* AdFlowLogHandle::share(AdShowType) {
    static auto* log = new AdFlowLogHandle;
    return log;
}
std::vector<std::string> AdFlowLogHandle::getAdFlowInfo(bool) {
    return {};
}
// Leaves the caller's object as it was, adding no keys.
void AdFlowLogHandle::getAdFlowInfo(engine::Json::Object&, int, bool) {}
// With null for every key, `AdPool::getUnits` returns an empty list.
AdAdapter* AdAdapterFactory::getAdapter(const std::string&) const {
    return nullptr;
}
AdBidder* AdBidderFactory::getBidder(const std::string&) const {
    return nullptr;
}
AdPreloader* AdPreloader::shared(AdShowType) {
    return nullptr;
}
std::string AdPreloader::getOtherIdx() const {
    return {};
}
AdOffer AdPreloader::getNowMaxPriceAd() const {
    return {};
}
AdAuction* AdAuction::shared(AdShowType) {
    return nullptr;
}

} // namespace ad
