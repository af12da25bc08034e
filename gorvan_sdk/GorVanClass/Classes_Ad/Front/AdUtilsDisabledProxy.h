/*
 * Answers ad calls without showing an ad: three front ends override the calls that would show
 * something, and a subclass of `AdUtils` hands them out. Calls about consent, remote configuration
 * and the on/off switch go through to the real object.
 */
#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"

namespace ad {

// `showVideo` runs only the close callback, before it returns; the other one is dropped.
class AdUtilsVideoDisabledProxy : public AdUtilsVideo {
public:
    bool hasVideo(const std::string&) override { return false; }
    void showVideo(const std::string&, Callback, Callback onClose) override {
        if (onClose)
            onClose();
    }
};

// Overriding one `show` would hide the other overloads, hence the using declaration. They end in
// this override, so `done` or `onNotShown` runs at once.
class AdUtilsInterstitialDisabledProxy : public AdUtilsInterstitial {
public:
    using AdUtilsInterstitial::show;
    void show(const std::string&, ResultCallback callback) override {
        if (callback)
            callback({false, InterstitialShowResult::kAdsOff, "AdUtilsDisabledProxy"});
    }
};

class AdUtilsBannerDisabledProxy : public AdUtilsBanner {
public:
    void visibleShow() override {}
    void visibleHide() override {}
    bool isBannerVisible() const override { return false; }
    void onLevelStartCheckIsShowOnlyInLevelReady() override {}
    void setRefreshFacebook(bool) override {}
};

/// Stands in for the ad system while ads are off. It shows nothing and lets no caller wait; what the ad system must
/// know for the day on which it is switched on, it passes on.
class AdUtilsDisabledProxy : public AdUtils {
public:
    explicit AdUtilsDisabledProxy(AdUtils& real) : _real(real) {}

    AdUtilsVideo* getVideoUtils() override { return &_video; }
    AdUtilsInterstitial* getInterstitialUtils() override { return &_interstitial; }
    AdUtilsBanner* getBannerAdUtils() override { return &_banner; }

    // These must reach the real object, since the proxy's inherited part has separate flags of its
    // own.
    void passGDPRCheck() override { _real.passGDPRCheck(); }
    void remoteConfigUpdateCompleted() override { _real.remoteConfigUpdateCompleted(); }
    void enableAdSystem(bool persist) override { _real.enableAdSystem(persist); }
    void disableAdSystem(bool persist) override { _real.disableAdSystem(persist); }

    // Empty on purpose: the base versions would work on the proxy's own inherited state.
    void initWithGDPRSkip(bool) override {}
    void onPause() override {}
    void onResume() override {}
    void preloadAllAdWithPageCheckFalse() override {}
    void setMuteAd(bool) override {}
    float getAvgPriceOfAdShow(AdShowType, int) override { return -1; }
    float getCurrentMaxReadyPrice(AdShowType, const std::string&) override { return -1; }

private:
    // Not owned; it must outlive the proxy.
    AdUtils& _real;
    AdUtilsVideoDisabledProxy _video;
    AdUtilsInterstitialDisabledProxy _interstitial;
    AdUtilsBannerDisabledProxy _banner;
};

} // namespace ad
