#include "java/standin/JavaClasses.h"
#include "java/standin/Natives.h"

// There are no ads here. Every request is refused, so that no time-out has to run.
namespace java::standin {
namespace {

void refuseLoad(const Arguments& arguments) {
    callNativeLater("nativeOnAdStartLoading", {arguments[0]});
    callNativeLater("nativeOnAdLoadError", {arguments[0], false, "no fill"});
}

void refuseBid(const Arguments& arguments) {
    callNativeLater("nativeCallbackOnPriceError", {arguments[0], "no bid"});
}

void refuseToken(const Arguments& arguments) {
    callNativeLater("nativeOnGotQueryInfoFailed", {arguments[0]});
}

void showNothing(const Arguments& arguments) {
    callNativeLater("nativeOnPauseGameByAd");
    callNativeLater("nativeOnAdShow", {arguments[0]});
    callNativeLater("nativeOnAdClosed", {arguments[0]});
}

} // namespace

void defineAdClasses() {
    const std::vector<MethodTable::Row> ads = {
        {"initPlatformAdapters", "(ILjava/lang/String;)V"},
        {"initPlatformAdapters", "(ILjava/lang/String;Ljava/lang/String;)V"},
        {"init", "(Ljava/lang/String;Ljava/lang/String;I)V"},
        {"preload", "(Ljava/lang/String;)V", does(refuseLoad)},
        {"preload", "(Ljava/lang/String;Ljava/lang/String;)V", does(refuseLoad)},
        {"bidQueryPrice", "(Ljava/lang/String;F)V", does(refuseBid)},
        {"show", "(Ljava/lang/String;)V", does(showNothing)},
        {"showBanner", "(Ljava/lang/String;)V"},
        {"hideBanner", "(Ljava/lang/String;)V"},
        {"destructCallback", "(Ljava/lang/String;)V"},
        {"bidNotifyWin", "(Ljava/lang/String;F)V"},
        {"bidNotifyLoss", "(Ljava/lang/String;F)V"},
        {"notifyAddRequestTiming", "(Ljava/lang/String;I)V", does(refuseToken)},
        {"nativeAdShow", "(Ljava/lang/String;)V"},
        {"nativeAdClicked", "(Ljava/lang/String;)V"},
        {"nativeAdClosed", "(Ljava/lang/String;)V"},
        {"nativeAdChoiceClicked", "(Ljava/lang/String;)V"},
        {"nativeInitGDPRCMP", "(Ljava/lang/String;)V"},
        {"nativeAutoShowGDPR", "()V", answersWith("nativeUpdateGDPRConsent")},
        {"nativeManualShowGDPR", "()V", answersWith("nativeUpdateGDPRConsent")},
        {"setMuteAd", "(Z)V"},
        {"setDebugMode", "(Z)V"},
        {"release", "(Ljava/lang/String;)Z"},
        {"showWithAlpha", "(Ljava/lang/String;F)V"},
        {"setBidFloor", "(Ljava/lang/String;F)V"},
        {"getNativeAdContent", "(Ljava/lang/String;)Ljava/lang/String;"},
        {"getFacebookAdCacheDir", "()Ljava/lang/String;"},
    };
    const std::vector<MethodTable::Row> installSources = {
        {"callFacebookApi_vexel", "()V", answersWith("receiveFacebookApi", {""})},
        {"callGoogleReferrerApi", "()V",
         answersWith("receiveGoogleReferrerApi", {"utm_source=google-play&utm_medium=organic"})},
        {"requestGoogleReferrerBroadcast", "()V"},
        {"callFacebookContentProvider", "()V"},
        {"sendUserRetain", "()V"},
        {"requestServerDate", "()V"},
    };
    MethodTable::getInstance()->define("com/facebook/appevents/a/AdUtils", ads);
    MethodTable::getInstance()->define("com/facebook/appevents/b/AdSourceUtils", installSources);
}

} // namespace java::standin
