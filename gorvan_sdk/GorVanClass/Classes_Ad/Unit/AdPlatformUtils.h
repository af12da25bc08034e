#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"

namespace ad {

/// The calls into the Java side's ad layer. Its answers come later, through the natives of AdJniHelper.cpp.
class AdPlatformUtils {
public:
    static void initPlatformAdapters(int platform, const std::string& appId);
    static void initPlatformAdapters(int platform, const std::string& appId, const std::string& extra);
    static void init(const std::string& adKey, const std::string& adId, AdType kind);

    // These three wait for their turn in the `PreloadLimiter`.
    static void preload(const std::string& adId);
    static void preload(const std::string& adId, const std::string& payload);
    static void bidQueryPrice(const std::string& adId, float floor);
    // The same at once.
    static void callNativePreload(const std::string& adId);
    static void callNativePreload(const std::string& adId, const std::string& payload);
    static void callNativeBidQueryPrice(const std::string& adId, float floor);

    static void show(const std::string& adId);
    static void showVideo(const std::string& adId) { show(adId); }
    static void showBanner(const std::string& adId) { show(adId); }
    static void visibleShowBanner(const std::string& adId);
    static void visibleHideBanner(const std::string& adId);

    static void bidNotifyWin(const std::string& adId, float price);
    static void bidNotifyLoss(const std::string& adId, float price);
    /// Nobody waits for the pending answer any longer.
    static void destructCallback(const std::string& adId);
    /// Asks for a server bidder's token.
    static void notifyAddRequestTiming(const std::string& adId, AdShowType format);

    static void nativeAdShow(const std::string& adId);
    static void nativeAdClicked(const std::string& adId);
    static void nativeAdClosed(const std::string& adId);
    static void nativeAdChoiceClicked(const std::string& adId);

    static void initGDPRCMP(const std::string& rulesetId);
    /// Where no question is needed, consent is settled at once.
    static void autoShowPrivacyBanner(bool needed);
    static void manualShowGDPRBanner();
    static void setMuteAd(bool mute);
    static void setDebugMode(bool on);

    // For callers outside this repository.
    static void callNativePlatformAdapters(int platform, const std::string& appId) {
        initPlatformAdapters(platform, appId);
    }
    static void callNativePlatformAdapters(int platform, const std::string& appId, const std::string& extra) {
        initPlatformAdapters(platform, appId, extra);
    }
    static void callNativeInit(const std::string& adKey, const std::string& adId, AdType kind) {
        init(adKey, adId, kind);
    }
    static bool callNativeRelease(const std::string& adId) { return release(adId); }
    static void callNativeAddRequestTiming(const std::string& adId, AdShowType format) {
        notifyAddRequestTiming(adId, format);
    }
    static void callNativeSetBidFloor(const std::string& adId, float floor);
    static bool release(const std::string& adId);
    static void showWithAlpha(const std::string& adId, float alpha);
    static std::string getNativeAdContent(const std::string& adId);
    static std::string getFacebookAdCacheDir();
};

} // namespace ad
