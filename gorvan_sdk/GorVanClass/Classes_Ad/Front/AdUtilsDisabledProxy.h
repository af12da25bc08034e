#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"

namespace ad {

class AdUtilsVideoDisabledProxy : public AdUtilsVideo {
public:
    bool hasVideo(const std::string&) override { return false; }
    void showVideo(const std::string&, std::function<void()>, std::function<void()> onClose) override {
        if (onClose)
            onClose();
    }
};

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
    void setRefreshFacebook(bool) override {}
};

/// Stands in for the ad system while ads are off. It shows nothing and lets no caller wait.
class AdUtilsDisabledProxy : public AdUtils {
public:
    AdUtilsVideo* getVideoUtils() override { return &_video; }
    AdUtilsInterstitial* getInterstitialUtils() override { return &_interstitial; }
    AdUtilsBanner* getBannerAdUtils() override { return &_banner; }

    void initWithGDPRSkip(bool) override {}
    void onPause() override {}
    void onResume() override {}
    void setMuteAd(bool) override {}

private:
    AdUtilsVideoDisabledProxy _video;
    AdUtilsInterstitialDisabledProxy _interstitial;
    AdUtilsBannerDisabledProxy _banner;
};

} // namespace ad
