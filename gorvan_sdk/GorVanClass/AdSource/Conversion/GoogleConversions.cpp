/*
 * Turns four kinds of call into one conversion request each and passes it to `send`. That function
 * first checks that a Google Ads host is configured, then collects the version numbers, waits for
 * the advertising id and hands everything to `AdMobNetWork`. The result comes back through
 * `onResult`, which stays unanswered if the id never arrives.
 */
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/GoogleConversions.h"

#include "engine/base/MainThread.h"
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/AdMobNetWork.h"
#include "gorvan_sdk/GorVanClass/AdSource/IDFATool.h"
#include "gorvan_sdk/GorVanClass/Config/Deployment.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"

namespace {

void send(const std::string& devToken, const std::string& linkId, const AdMobRequestEvent& event,
          AdMobResultCallback onResult) {
    if (gorvan::Deployment::getInstance()->googleAdsHost.empty()) {
        // The callback may be empty, so it is tested first. The failure event is captured by
        // value, because it must still exist when the main thread runs the lambda after `send` has
        // returned.
        if (onResult)
            engine::postToMainThread(
                [onResult, failure = AdMobResponseEvent::failure("[err 4]:")] { onResult(&failure); });
        return;
    }
    const std::string appVersion = std::to_string(GorvanUserData::getInstance()->getFirstAppVersion());
    const std::string osVersion = std::to_string(GorvanPlatform::getAndroidAPIVersion());
    // Captures by copy: the id may come seconds later, when the caller's strings behind the
    // references are gone.
    IDFATool::getInstance()->getIdfa([=](const std::string& advertisingId) {
        AdMobNetWork::getInstance(devToken, linkId)
            ->SendAdMobEvent(event, appVersion, osVersion, advertisingId, onResult);
    });
}

} // namespace

void SendGoogleEvent(const std::string& devToken, const std::string& linkId, AdMobResultCallback onResult, int type) {
    send(devToken, linkId, AdMobRequestEvent(static_cast<S2SEVENT_TYPE>(type)), std::move(onResult));
}

void SendFirstOpenEvent(const std::string& devToken, const std::string& linkId, AdMobResultCallback onResult) {
    SendGoogleEvent(devToken, linkId, std::move(onResult), FIRST_OPEN_TYPE);
}

void SendGoogleEventInAppPurchase(const std::string& devToken, const std::string& linkId, AdMobResultCallback onResult,
                                  float dollars) {
    AdMobRequestEvent purchase(IN_APP_PURCHASE);
    // The amount travels as the event's first float parameter, in dollars, and must be set before
    // `send` copies the event into its lambda.
    purchase.SetEventParam1Float(dollars);
    send(devToken, linkId, purchase, std::move(onResult));
}

void SendCustomEvent(const std::string& devToken, const std::string& linkId, const std::string& name,
                     AdMobResultCallback onResult) {
    send(devToken, linkId, AdMobRequestEvent(CUSTOME_TYPE, name.c_str()), std::move(onResult));
}
