/*
 * Serves house ads from within the game. A preload asks the placement for valid ad data and
 * reports the outcome through the same load callbacks that other units use; a show opens the house
 * ads' layer and hands it this unit. Both need house ads to be activated.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterGorvan.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanAdController.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/KivAdLayerController.h"
#include "gorvan_sdk/GorVanClass/Platform/AdConditionGameResume.h"

namespace ad {
namespace {

constexpr const char* kNoFill = "Gorvan No Fill";

} // namespace

void AdAdapterGorvan::announce() {
    GorvanAdController::getInstance()->addAdInit(getAdId(), getAdKey());
}

GorvanInterstitialAd* AdAdapterGorvan::placement() const {
    return GorvanAdController::getInstance()->getGorvanInterstitialAd(getAdId());
}

bool AdAdapterGorvan::isHasAd() const {
    return AdUtils::shared()->isGorvanAdActivate() && placement() && !placement()->getValidAdResData().isNull();
}

void AdAdapterGorvan::preload(AdPreloadListener* listener) {
    _preloadListener = listener;
    // Stored before the callbacks run, so a listener that asks isReady gets the new answer.
    _isReady = isHasAd();
    if (_isReady)
        sdkCallbackOnAdLoaded();
    else
        sdkCallbackOnAdLoadError(false, kNoFill);
}

void AdAdapterGorvan::show(AdIntersitialShowListener* listener) {
    _interstitialListener = listener;
    beginShow();
    // beginShow has already run, so this fails the new show and not the one before it.
    if (!AdUtils::shared()->isGorvanAdActivate())
        return failShow("Gorvan was set not to show");
    // Any attempt from here on uses up the readiness, even one that finds no placement; the next
    // preload sets it again.
    _isReady = false;
    GorvanInterstitialAd* ads = placement();
    if (!ads)
        return failShow(kNoFill);
    // Before the layer opens: one that cannot open fails at once, and that takes the mark away.
    AdConditionGameResume::shared()->setHouseAdShowing(true);
    KivAdLayerController::getInstance()->openInterstitialAdLayer(GorvanAdType::Interstitial, ads,
                                                                 ads->getCurShowAdIndex(), this);
}

void AdAdapterGorvan::sdkCallbackOnAdShow() {
    // The result is ignored, so every call counts as an impression.
    getShow().takeShown();
    countImpression();
}

} // namespace ad
