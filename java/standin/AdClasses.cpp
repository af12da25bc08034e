/*
 * Enters the ad class and the install source class into the method table and connects them to the
 * simulated ad network. A call to an ad method with an answer is carried to the main thread, where
 * it becomes a request to the one AdNetwork. The network is reset with the stored consent before
 * the methods are defined. The install source methods do not touch the network: two of them answer
 * through a native, and the rest do nothing.
 */
#include "engine/base/MainThread.h"
#include "java/standin/AdNetwork.h"
#include "java/standin/JavaClasses.h"
#include "java/standin/Store.h"

namespace java {
namespace {

// The arguments are captured by copy, so the task on the main thread does not depend on those of
// the call still being there. The network is looked up only when the task runs.
Answer tellsNetwork(void (*tell)(AdNetwork&, const Arguments&)) {
    return standin::does([tell](const Arguments& arguments) {
        engine::runOnMainThread([=] { tell(*AdNetwork::getInstance(), arguments); });
    });
}

/// For the methods whose first argument, the unit's id, is all that counts.
template <void (AdNetwork::*request)(const std::string&)>
Answer asks() {
    // The request is a template argument and not a capture, because only a lambda without captures
    // converts to the plain function pointer that tellsNetwork takes. Signatures used with it must
    // begin with a String.
    return tellsNetwork(
        [](AdNetwork& network, const Arguments& arguments) { (network.*request)(arguments[0].as<std::string>()); });
}

} // namespace

void standin::defineAdClasses(const std::shared_ptr<Store>& own) {
    constexpr const char* kConsentKey = "consentIsSettled";
    // The callback shares ownership of the store, which therefore lives as long as the network
    // keeps the callback.
    AdNetwork::getInstance()->reset(own->number(kConsentKey) != 0, [own] { own->set(kConsentKey, true); });

    // The second String of the signature is passed over; index 2 is the int with the unit's type.
    const auto init = [](AdNetwork& network, const Arguments& arguments) {
        network.init(arguments[0].as<std::string>(), arguments[2].as<int>());
    };
    // A row without an answer still makes its method present, so lookups find it and a call gives
    // an empty JavaValue. Rows with the same name are told apart by their signatures, as with the
    // two forms of preload.
    const std::vector<MethodTable::Row> ads = {
        {"initPlatformAdapters", "(ILjava/lang/String;)V"},
        {"initPlatformAdapters", "(ILjava/lang/String;Ljava/lang/String;)V"},
        {"init", "(Ljava/lang/String;Ljava/lang/String;I)V", tellsNetwork(init)},
        {"preload", "(Ljava/lang/String;)V", asks<&AdNetwork::load>()},
        {"preload", "(Ljava/lang/String;Ljava/lang/String;)V", asks<&AdNetwork::load>()},
        {"bidQueryPrice", "(Ljava/lang/String;F)V", asks<&AdNetwork::bid>()},
        {"show", "(Ljava/lang/String;)V", asks<&AdNetwork::show>()},
        {"showBanner", "(Ljava/lang/String;)V", asks<&AdNetwork::showBanner>()},
        {"hideBanner", "(Ljava/lang/String;)V", asks<&AdNetwork::hideBanner>()},
        {"destructCallback", "(Ljava/lang/String;)V"},
        {"bidNotifyWin", "(Ljava/lang/String;F)V"},
        {"bidNotifyLoss", "(Ljava/lang/String;F)V"},
        {"notifyAddRequestTiming", "(Ljava/lang/String;I)V", asks<&AdNetwork::giveToken>()},
        {"nativeAdShow", "(Ljava/lang/String;)V"},
        {"nativeAdClicked", "(Ljava/lang/String;)V"},
        {"nativeAdClosed", "(Ljava/lang/String;)V"},
        {"nativeAdChoiceClicked", "(Ljava/lang/String;)V"},
        {"nativeInitGDPRCMP", "(Ljava/lang/String;)V"},
        {"nativeAutoShowGDPR", "()V", tellsNetwork([](AdNetwork& network, auto&) { network.askForConsent(false); })},
        {"nativeManualShowGDPR", "()V", tellsNetwork([](AdNetwork& network, auto&) { network.askForConsent(true); })},
        {"setMuteAd", "(Z)V"},
        {"setDebugMode", "(Z)V"},
        {"release", "(Ljava/lang/String;)Z"},
        {"showWithAlpha", "(Ljava/lang/String;F)V"},
        {"setBidFloor", "(Ljava/lang/String;F)V"},
        {"getNativeAdContent", "(Ljava/lang/String;)Ljava/lang/String;"},
        {"getFacebookAdCacheDir", "()Ljava/lang/String;"},
    };
    // The referrer text is what an organic install from the store would report, so the library
    // sees no campaign.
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

} // namespace java
