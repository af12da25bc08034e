#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsBanner.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsInterstitial.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsVideo.h"

namespace ad {

/// The game's one entry to ads.
class AdUtils {
public:
    /// The installed ad system; without one a substitute that calls back at once, so that callers never test a flag.
    static AdUtils* shared();
    /// Not owned; null switches the ads off again.
    static void install(AdUtils* adSystem);

    virtual ~AdUtils() = default;

    virtual AdUtilsVideo* getVideoUtils() = 0;
    virtual AdUtilsInterstitial* getInterstitialUtils() = 0;
    virtual AdUtilsBanner* getBannerAdUtils() = 0;

    /// Starts the ad system, with `skip` before the player's consent is settled.
    virtual void initWithGDPRSkip(bool skip) = 0;
    virtual void onPause() = 0;
    virtual void onResume() = 0;
    virtual void setMuteAd(bool mute) = 0;

    /// The page whose interstitial greets the player on their return to the game.
    void setOnResumePage(const std::string& page) { _onResumePage = page; }
    const std::string& getOnResumePage() const { return _onResumePage; }

    void setAdShowing(bool showing) { _adShowing = showing; }
    bool getAdShowing() const { return _adShowing; }
    void setAdShowingVideo(bool showing) { _adShowingVideo = showing; }
    bool getAdShowingVideo() const { return _adShowingVideo; }

private:
    std::string _onResumePage = "Before";
    bool _adShowing = false;
    bool _adShowingVideo = false;
};

} // namespace ad
