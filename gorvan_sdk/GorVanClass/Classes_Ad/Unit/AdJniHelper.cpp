// The native methods through which the Java side's ad layer reports. They are entered on Java threads, copy their
// arguments and hand them to the main thread, in order.

#include "engine/base/MainThread.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidderFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AppLovinPoolConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Platform/AdConditionGameResume.h"
#include "java/Jni.h"

using namespace ad;
using engine::postToMainThread;

namespace {

// Calls one report method of the unit with this ad id, on the main thread. The report's arguments
// are taken by value, so the posted task holds its own copies of them.
template <class Report, class... Args>
void tellUnit(JNIEnv* env, jstring adId, Report report, Args... args) {
    // The id becomes native text here, on the Java thread, because env belongs to this thread and
    // adId is a local reference that ends with the native call. The lambda must use neither: [=]
    // captures just what its body names, which is id, report and args.
    postToMainThread([=, id = java::toString(env, adId)] {
        // The unit is looked up when the task runs, not when Java reports, so a report for an id
        // that has no unit by then is dropped.
        if (AdAdapter* unit = AdAdapterFactory::getInstance()->getAdapter(id))
            (unit->*report)(args...);
    });
}

// The same path as tellUnit, but the id is looked up among the bidders, and the report carries
// exactly one argument.
template <class Report, class Argument>
void tellBidder(JNIEnv* env, jstring adId, Report report, Argument argument) {
    postToMainThread([=, id = java::toString(env, adId)] {
        if (AdBidder* bidder = AdBidderFactory::getInstance()->getBidder(id))
            (bidder->*report)(argument);
    });
}

// For services that are a single object. Nothing is looked up or dropped here: the id goes along
// as the report's first argument, and the service must sort out whom it concerns. Service can't be
// deduced from the arguments, so each caller names it.
template <class Service, class Report, class... Args>
void tell(JNIEnv* env, jstring adId, Report report, Args... args) {
    postToMainThread([=, id = java::toString(env, adId)] { (Service::getInstance()->*report)(id, args...); });
}

} // namespace

// JNI finds these functions by their exported names, which spell out the Java package, class and
// method. A rename on either side must be matched on the other, or the Java call fails with an
// UnsatisfiedLinkError.
#define AD_NATIVE(name) extern "C" JNIEXPORT void JNICALL Java_com_facebook_appevents_a_AdJniHelper_##name

AD_NATIVE(nativeOnAdStartLoading)(JNIEnv* env, jclass, jstring adId) {
    tellUnit(env, adId, &AdAdapter::sdkCallbackOnAdStartLoading);
}

AD_NATIVE(nativeOnAdLoaded)(JNIEnv* env, jclass, jstring adId) {
    tellUnit(env, adId, &AdAdapter::sdkCallbackOnAdLoaded);
}

AD_NATIVE(nativeOnAdLoadError)(JNIEnv* env, jclass, jstring adId, jboolean flag, jstring message) {
    // The message is converted before tellUnit is called, for the same reason as the id: a jstring
    // must not reach the main thread.
    tellUnit(env, adId, &AdAdapter::sdkCallbackOnAdLoadError, flag != JNI_FALSE, java::toString(env, message));
}

AD_NATIVE(nativeOnChangeLoadedState2Failed)(JNIEnv* env, jclass, jstring adId) {
    tellUnit(env, adId, &AdAdapter::sdkCallbackChangeLoadedState2Failed);
}

AD_NATIVE(onSdkAdContinue)(JNIEnv* env, jclass, jstring adId) {
    tellUnit(env, adId, &AdAdapter::sdkCallbackOnSdkAdContinue);
}

AD_NATIVE(nativeOnAdShow)(JNIEnv* env, jclass, jstring adId) {
    tellUnit(env, adId, &AdAdapter::sdkCallbackOnAdShow);
}

AD_NATIVE(nativeOnAdmobPaidEvent)(JNIEnv* env, jclass, jstring adId, jfloat value) {
    tellUnit(env, adId, &AdAdapter::sdkCallbackOnAdmobPaidEvent, value);
}

AD_NATIVE(nativeOnAdClicked)(JNIEnv* env, jclass, jstring adId) {
    tellUnit(env, adId, &AdAdapter::sdkCallbackOnAdClicked);
}

AD_NATIVE(nativeOnAdClosed)(JNIEnv* env, jclass, jstring adId) {
    tellUnit(env, adId, &AdAdapter::sdkCallbackOnAdClosed);
}

AD_NATIVE(nativeOnVideoAdRewardGot)(JNIEnv* env, jclass, jstring adId) {
    tellUnit(env, adId, &AdAdapter::sdkCallbackOnAdVideoAdRewardGot);
}

AD_NATIVE(nativeCallbackOnPriceReady)(JNIEnv* env, jclass, jstring adId, jfloat price) {
    tellBidder(env, adId, &AdBidder::nativeCallbackOnPriceReady, price);
}

AD_NATIVE(nativeCallbackOnPriceError)(JNIEnv* env, jclass, jstring adId, jstring error) {
    tellBidder(env, adId, &AdBidder::nativeCallbackOnPriceError, java::toString(env, error));
}

AD_NATIVE(nativeCallbackOnGotEncryptCPM)(JNIEnv* env, jclass, jstring adId, jstring pricePoint) {
    tellBidder(env, adId, &AdBidder::nativeCallbackOnGotEncryptCPM, java::toString(env, pricePoint));
}

AD_NATIVE(nativeCallbackOnGotRealEcpm)(JNIEnv* env, jclass, jstring adId, jfloat ecpm) {
    tell<AdWorthUtils>(env, adId, &AdWorthUtils::gotRealEcpm, ecpm);
}

AD_NATIVE(nativeCallbackOnNetworkInfo)(JNIEnv* env, jclass, jstring adId, jstring info) {
    tell<AdWorthUtils>(env, adId, &AdWorthUtils::gotNetworkInfo, java::toString(env, info));
}

AD_NATIVE(nativeOnGotQueryInfo)(JNIEnv* env, jclass, jstring adId, jstring token) {
    tell<AdServerBidPreloader>(env, adId, &AdServerBidPreloader::nativeOnGotQueryInfo, java::toString(env, token));
}

AD_NATIVE(nativeOnGotQueryInfoFailed)(JNIEnv* env, jclass, jstring adId) {
    // With no further arguments the pack is empty, and the method is called with the id alone.
    tell<AdServerBidPreloader>(env, adId, &AdServerBidPreloader::nativeOnGotQueryInfoFailed);
}

AD_NATIVE(nativeOnPauseGameByAd)(JNIEnv*, jclass) {
    postToMainThread([] { AdConditionGameResume::shared()->pauseBySDK(); });
}

AD_NATIVE(nativeUpdateGDPRConsent)(JNIEnv*, jclass) {
    // Passed as a plain function, since it needs neither id nor arguments.
    // AdPlatformUtils::autoShowPrivacyBanner calls the same one directly when no banner is needed.
    postToMainThread(AdConfig::updateGDPRConsentCallBack);
}

/// The one that answers at once, on the calling thread.
extern "C" JNIEXPORT jstring JNICALL
Java_com_facebook_appevents_a_adapter_MAX_AdAdapterMax_getAppLovinPoolAdIds(JNIEnv* env, jclass) {
    // Reading from a Java thread works because AppLovinPoolConfig locks its list and builds the
    // text from a copy. Without ids Java gets an empty string.
    return java::newString(env, AppLovinPoolConfig::getInstance()->getFormattedAdIds());
}
