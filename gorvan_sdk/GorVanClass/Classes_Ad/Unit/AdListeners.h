#pragma once

#include <string>

/// What a unit tells whoever asked it to load or to show.
namespace ad {

class AdAdapter;

class AdPreloadListener {
public:
    virtual ~AdPreloadListener() = default;

    virtual void onLoadSuccess(AdAdapter*) {}
    virtual void onLoadDelay(AdAdapter*) {}
    virtual void onLoadTimeout(AdAdapter*) {}
    virtual void onLoadFail(AdAdapter*) {}
    virtual void onExpired(AdAdapter*) {}
    /// The load of a bidder that won has ended, one way or another.
    virtual void onAdBidderPreloadFinish() {}
};

class AdIntersitialShowListener {
public:
    virtual ~AdIntersitialShowListener() = default;

    virtual void onIntersitialReadyToShow() {}
    virtual void onIntersitialAdShown(AdAdapter*) {}
    virtual void onIntersitialAdShowFailed(const std::string& /*message*/) {}
    virtual void onIntersitialAdClosed(AdAdapter*) {}
    virtual void onIntersitialAdClicked(AdAdapter*) {}
};

class AdVideoShowListener {
public:
    virtual ~AdVideoShowListener() = default;

    virtual void onVideoReadyToShow() {}
    virtual void onVideoAdShown(AdAdapter*) {}
    virtual void onVideoAdRewardGot(AdAdapter*) {}
    virtual void onVideoAdRewardCanceled(AdAdapter*) {}
    virtual void onVideoAdClosed(AdAdapter*) {}
    virtual void onVideoAdClicked(AdAdapter*) {}
};

class AdBannerShowListener {
public:
    virtual ~AdBannerShowListener() = default;

    virtual void onBannerAdReadyToShow() {}
    virtual void onBannerAdShown(AdAdapter*) {}
    virtual void onBannerAdShowFailed(const std::string& /*message*/) {}
    virtual void onBannerAdClicked(AdAdapter*) {}
};

} // namespace ad
