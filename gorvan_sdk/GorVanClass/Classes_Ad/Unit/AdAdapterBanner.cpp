/*
 * Drives a banner through loading, showing, hiding and pausing: each of these commands sets the
 * unit's new state first and then calls the platform with the ad id. Whether an ad is in stock is
 * kept apart from that state in _isLoaded, which a load sets and which a failure, a show, an
 * expiry or a release clears.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterBanner.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdPlatformUtils.h"

namespace ad {

bool AdAdapterBanner::isReady() {
    // Called for its side effect: an expired ad clears _isLoaded, which the return below then
    // reads.
    isExpired();
    return getState() != State::Unavailable && isCanLoad() && _isLoaded;
}

bool AdAdapterBanner::isExpired() {
    const bool expired = AdAdapter::isExpired();
    if (expired)
        _isLoaded = false;
    return expired;
}

void AdAdapterBanner::releaseRes() {
    AdAdapter::releaseRes();
    _isLoaded = false;
}

void AdAdapterBanner::preload() {
    setState(State::Loading);
    AdPlatformUtils::preload(getAdId());
}

void AdAdapterBanner::showBanner(AdBannerShowListener* listener) {
    setState(State::Showing);
    // Assigned even when null, so a call without a listener drops the previous one.
    _bannerListener = listener;
    AdPlatformUtils::showBanner(getAdId());
}

void AdAdapterBanner::visibleShow() {
    setState(State::Showing);
    AdPlatformUtils::visibleShowBanner(getAdId());
}

void AdAdapterBanner::visibleHide() {
    setState(State::Hide);
    AdPlatformUtils::visibleHideBanner(getAdId());
}

void AdAdapterBanner::pauseBanner() {
    enter(State::Paused, AdFlowLogState::Paused);
    AdPlatformUtils::visibleHideBanner(getAdId());
}

void AdAdapterBanner::resumeBanner() {
    enter(State::Showing, AdFlowLogState::Shown);
    AdPlatformUtils::visibleShowBanner(getAdId());
}

void AdAdapterBanner::sdkCallbackOnAdLoaded() {
    _isLoaded = true;
    // The network may bring it up by itself, in place of the one on screen.
    beginShow();
    AdAdapter::sdkCallbackOnAdLoaded();
}

void AdAdapterBanner::sdkCallbackOnAdLoadError(bool flag, const std::string& message) {
    _isLoaded = false;
    AdAdapter::sdkCallbackOnAdLoadError(flag, message);
}

void AdAdapterBanner::sdkCallbackChangeLoadedState2Failed() {
    _isLoaded = false;
    AdAdapter::sdkCallbackChangeLoadedState2Failed();
}

void AdAdapterBanner::sdkCallbackOnAdShow() {
    // Cleared before the base tells its listeners, so that a load reported from within them is not
    // wiped out afterwards.
    _isLoaded = false;
    AdAdapter::sdkCallbackOnAdShow();
    if (_bannerListener)
        _bannerListener->onBannerAdShown(this);
}

} // namespace ad
