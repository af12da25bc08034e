/*
 * Stands in for the whole ad system with one object that is the front and its video, interstitial
 * and banner parts at once. Showing an ad records the page, keeps the callbacks and marks the ad
 * as showing; the test then ends it with one of the close methods, which run those callbacks. The
 * public flags decide beforehand whether ads are ready, and the counters tell afterwards what the
 * game has called.
 */
#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"

#include <utility>
#include <vector>

namespace support {

/// An ad system that has ads, installed while it lives. An ad stays on screen until the test closes it.
class FakeAds : public ad::AdUtils, ad::AdUtilsVideo, ad::AdUtilsInterstitial, ad::AdUtilsBanner {
public:
    FakeAds() { install(this); }
    ~FakeAds() override { install(nullptr); }

    bool videoReady = true;
    /// Off: interstitials are refused at once, as when none is loaded, or another one is up.
    bool interstitialReady = true;

    /// The pages that were asked for, oldest first.
    std::vector<std::string> interstitialPages;
    std::vector<std::string> videoPages;
    bool muted = false;
    bool startedBeforeConsent = false;
    int pauses = 0;
    int resumes = 0;

    // The ad counts as closed, and its callback is taken out, before the callback runs. It can
    // thus ask for the next interstitial at once, without being refused or having its new callback
    // overwritten.
    void closeInterstitial() {
        setAdShowing(false);
        if (const auto callback = std::exchange(_onInterstitialClosed, nullptr))
            callback({true, ad::InterstitialShowResult::kShown, ""});
    }

    // Both callbacks are taken out before either runs, so one that starts another video does not
    // mix with this one. The reward comes before the close.
    void closeVideo(bool watchedToTheEnd) {
        setAdShowingVideo(false);
        const auto onReward = std::exchange(_onReward, nullptr);
        const auto onClose = std::exchange(_onVideoClosed, nullptr);
        if (watchedToTheEnd && onReward)
            onReward();
        if (onClose)
            onClose();
    }

    // The parts are private bases, so other code reaches them through these getters.
    AdUtilsVideo* getVideoUtils() override { return this; }
    AdUtilsInterstitial* getInterstitialUtils() override { return this; }
    AdUtilsBanner* getBannerAdUtils() override { return this; }
    void initWithGDPRSkip(bool skip) override { startedBeforeConsent = skip; }
    void onPause() override { ++pauses; }
    void onResume() override { ++resumes; }
    void setMuteAd(bool mute) override { muted = mute; }

private:
    bool hasVideo(const std::string&) override { return videoReady; }
    void setRefreshFacebook(bool) override {}

    void showVideo(const std::string& page, std::function<void()> onReward, std::function<void()> onClose) override {
        videoPages.push_back(page);
        _onReward = std::move(onReward);
        _onVideoClosed = std::move(onClose);
        setAdShowingVideo(true);
        // Without a video the close callback runs before this returns, and the reward is dropped.
        // The page is recorded all the same.
        if (!videoReady)
            closeVideo(false);
    }

    void show(const std::string& page, ResultCallback callback) override {
        interstitialPages.push_back(page);
        // A refusal answers at once and leaves the callback of an ad that is already up untouched.
        if (interstitialReady && !getAdShowing()) {
            _onInterstitialClosed = std::move(callback);
            setAdShowing(true);
        } else if (callback) {
            callback({.message = "No loaded"});
        }
    }

    ResultCallback _onInterstitialClosed;
    std::function<void()> _onReward;
    std::function<void()> _onVideoClosed;
};

} // namespace support
