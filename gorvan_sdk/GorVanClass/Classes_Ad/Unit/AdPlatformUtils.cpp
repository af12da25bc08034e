/*
 * Passes the ad code's calls on to static-style entry points of one Java class, each function
 * naming the Java method and handing over its arguments. Preloads and price queries take a detour:
 * they are queued in PreloadLimiter, and the queued task later makes the call through the matching
 * callNative function. Showing an ad first opens a new show on the unit, then calls Java.
 * Functions that use ask return Java's answer directly, while run brings nothing back.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdPlatformUtils.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/PreloadLimiter.h"
#include "gorvan_sdk/GorVanClass/Platform/JavaClass.h"

namespace ad {
namespace {

// The method names passed to run and ask below are plain strings, so a rename in the Java class
// isn't noticed when this code is compiled.
constexpr gorvan::JavaClass kAdLayer("com/facebook/appevents/a/AdUtils");

/// Whoever asks for it: what is reported next is of a new show.
void beginShow(const std::string& adId) {
    // An id without a unit is no error: the step is skipped and the caller still goes on to Java.
    if (AdAdapter* unit = AdAdapterFactory::getInstance()->getAdapter(adId))
        unit->beginShow();
}

} // namespace

void AdPlatformUtils::initPlatformAdapters(int platform, const std::string& appId) {
    kAdLayer.run("initPlatformAdapters", platform, appId);
}

void AdPlatformUtils::initPlatformAdapters(int platform, const std::string& appId, const std::string& extra) {
    kAdLayer.run("initPlatformAdapters", platform, appId, extra);
}

void AdPlatformUtils::init(const std::string& adKey, const std::string& adId, AdType kind) {
    // The kind crosses as a bare number, so the values of AdType are a contract with the Java side
    // and can't be reordered here alone.
    kAdLayer.run("init", adKey, adId, static_cast<int>(kind));
}

bool AdPlatformUtils::release(const std::string& adId) {
    return kAdLayer.ask<bool>("release", adId);
}

void AdPlatformUtils::preload(const std::string& adId) {
    // The lambda copies adId although the parameter is a reference. It has to, for the task may
    // run long after the caller's string has gone.
    PreloadLimiter::getInstance()->addTask([=] { callNativePreload(adId); });
}

void AdPlatformUtils::preload(const std::string& adId, const std::string& payload) {
    PreloadLimiter::getInstance()->addTask([=] { callNativePreload(adId, payload); });
}

void AdPlatformUtils::bidQueryPrice(const std::string& adId, float floor) {
    PreloadLimiter::getInstance()->addTask([=] { callNativeBidQueryPrice(adId, floor); });
}

void AdPlatformUtils::callNativePreload(const std::string& adId) {
    kAdLayer.run("preload", adId);
}

void AdPlatformUtils::callNativePreload(const std::string& adId, const std::string& payload) {
    kAdLayer.run("preload", adId, payload);
}

void AdPlatformUtils::callNativeBidQueryPrice(const std::string& adId, float floor) {
    kAdLayer.run("bidQueryPrice", adId, floor);
}

void AdPlatformUtils::show(const std::string& adId) {
    // This must come before the Java call, so that whatever the network reports of this ad is
    // counted towards the new show and not the one before.
    beginShow(adId);
    kAdLayer.run("show", adId);
}

void AdPlatformUtils::showWithAlpha(const std::string& adId, float alpha) {
    beginShow(adId);
    kAdLayer.run("showWithAlpha", adId, alpha);
}

void AdPlatformUtils::visibleShowBanner(const std::string& adId) {
    // Unlike showBanner, which goes through show, this opens no new show on the unit.
    kAdLayer.run("showBanner", adId);
}

void AdPlatformUtils::visibleHideBanner(const std::string& adId) {
    kAdLayer.run("hideBanner", adId);
}

void AdPlatformUtils::callNativeSetBidFloor(const std::string& adId, float floor) {
    kAdLayer.run("setBidFloor", adId, floor);
}

void AdPlatformUtils::bidNotifyWin(const std::string& adId, float price) {
    kAdLayer.run("bidNotifyWin", adId, price);
}

void AdPlatformUtils::bidNotifyLoss(const std::string& adId, float price) {
    kAdLayer.run("bidNotifyLoss", adId, price);
}

void AdPlatformUtils::destructCallback(const std::string& adId) {
    kAdLayer.run("destructCallback", adId);
}

void AdPlatformUtils::notifyAddRequestTiming(const std::string& adId, AdShowType format) {
    kAdLayer.run("notifyAddRequestTiming", adId, static_cast<int>(format));
}

void AdPlatformUtils::nativeAdShow(const std::string& adId) {
    kAdLayer.run("nativeAdShow", adId);
}

void AdPlatformUtils::nativeAdClicked(const std::string& adId) {
    kAdLayer.run("nativeAdClicked", adId);
}

void AdPlatformUtils::nativeAdClosed(const std::string& adId) {
    kAdLayer.run("nativeAdClosed", adId);
}

void AdPlatformUtils::nativeAdChoiceClicked(const std::string& adId) {
    kAdLayer.run("nativeAdChoiceClicked", adId);
}

std::string AdPlatformUtils::getNativeAdContent(const std::string& adId) {
    return kAdLayer.ask<std::string>("getNativeAdContent", adId);
}

std::string AdPlatformUtils::getFacebookAdCacheDir() {
    return kAdLayer.ask<std::string>("getFacebookAdCacheDir");
}

void AdPlatformUtils::initGDPRCMP(const std::string& rulesetId) {
    kAdLayer.run("nativeInitGDPRCMP", rulesetId);
}

void AdPlatformUtils::autoShowPrivacyBanner(bool needed) {
    // With a banner, the consent callback comes back through nativeUpdateGDPRConsent. Without one,
    // it runs here, before this function returns.
    if (needed)
        kAdLayer.run("nativeAutoShowGDPR");
    else
        AdConfig::updateGDPRConsentCallBack();
}

void AdPlatformUtils::manualShowGDPRBanner() {
    kAdLayer.run("nativeManualShowGDPR");
}

void AdPlatformUtils::setMuteAd(bool mute) {
    kAdLayer.run("setMuteAd", mute);
}

void AdPlatformUtils::setDebugMode(bool on) {
    kAdLayer.run("setDebugMode", on);
}

} // namespace ad
