/*
 * Plays an app's part against the simulated ad network and compares the reports that come back. A
 * test sets how ad units behave, calls a Java method by name, lets time pass and reads the reports
 * as one comma-separated string. They arrive through the JNI natives defined here, which append to
 * a shared string, so its order is the order of the callbacks. Reports that are not collected stay
 * there and fail the next collection.
 */
#include "java/standin/AdNetwork.h"

#include "engine/base/Strings.h"
#include "java/Call.h"
#include "java/Jni.h"
#include "java/standin/RemoteConfig.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/java/JavaSide.h"

#include <gmock/gmock.h>

using namespace java;
using namespace testing;

namespace {

std::string heard;

void hear(const std::string& report) {
    heard += (heard.empty() ? "" : ", ") + report;
}

// The string must still be empty on entry, since answers may come only while time passes and not
// from inside the call. Taking the text also clears it for the next step.
std::string reportsWithin(float seconds = 0.1f) {
    EXPECT_EQ(heard, "") << "an answer came from inside the call";
    support::runFor(seconds);
    return std::exchange(heard, {});
}

// Looks up class and signature by the method's name, so the name must be in the table. A call that
// fails has no value, and value() then throws instead of letting the test go on.
JavaValue call(const char* name, const Arguments& arguments = {}) {
    const auto* method = MethodTable::getInstance()->findFirst(name);
    return invoke(method->className.c_str(), name, method->signatureText.c_str(), arguments).value();
}

struct StandInAds : Test {
    StandInAds() {
        // The members are built before this body runs, so the Java side is already there when init
        // is called.
        support::freshStage();
        for (const auto& [id, type] : {std::pair{"full", 101}, {"video", 301}, {"strip", 401}})
            call("init", {id, id, type});
    }

    support::JavaSide java;
    AdNetwork& ads = *AdNetwork::getInstance();
};

} // namespace

// This program links no SDK, so these stand where its natives would.
#define NATIVE(name, report, ...)                                                                                      \
    extern "C" JNIEXPORT void Java_com_facebook_appevents_a_AdJniHelper_##name([[maybe_unused]] JNIEnv* env,           \
                                                                               jclass __VA_OPT__(, ) __VA_ARGS__) {    \
        hear(report);                                                                                                  \
    }
// The report is an expression pasted into the function's body, where it can use env and whatever
// parameters the list names. Parameters that are left unnamed are not reported.
NATIVE(nativeOnAdStartLoading, "loading", jstring)
NATIVE(nativeOnAdLoaded, "loaded " + toString(env, id), jstring id)
NATIVE(nativeOnAdLoadError, toString(env, message), jstring, jboolean, jstring message)
NATIVE(nativeCallbackOnPriceReady, engine::format("bid %g", price), jstring, jfloat price)
NATIVE(nativeCallbackOnPriceError, toString(env, message), jstring, jstring message)
NATIVE(nativeCallbackOnGotEncryptCPM, toString(env, cpm), jstring, jstring cpm)
NATIVE(nativeOnGotQueryInfo, "token", jstring, jstring)
NATIVE(nativeOnGotQueryInfoFailed, "no token", jstring)
NATIVE(nativeOnPauseGameByAd, "pause")
NATIVE(nativeOnAdShow, "show", jstring)
NATIVE(nativeOnAdmobPaidEvent, engine::format("paid %g", price), jstring, jfloat price)
NATIVE(nativeOnAdClicked, "click " + toString(env, id), jstring id)
NATIVE(nativeOnVideoAdRewardGot, "reward", jstring)
NATIVE(nativeOnAdClosed, "closed", jstring)
NATIVE(nativeUpdateGDPRConsent, "consent")

TEST_F(StandInAds, RequestsAreAnsweredAsTheUnitIsSet) {
    // The reports are read in two spans, up to 0.9 and up to 1.1 seconds. With a delay of 1 just
    // "loading" falls into the first and the answers into the second. A unit that fills but has no
    // price still gives "no bid", and a silent one does not even report loading.
    const struct {
        AdBehaviour behaviour;
        const char* atOnce;
        const char* later = "";
    } cases[] = {
        {{}, "loading, no fill, no bid, no token"},
        {{.fills = true}, "loading, loaded full, no bid, token"},
        {{.fills = true, .price = 2.5, .delay = 1, .encryptedCpm = "cpm"},
         "loading",
         "loaded full, bid 2.5, cpm, token"},
        {{.doubled = true}, "loading, loading, no fill, no fill, no bid, no bid, no token, no token"},
        {{.fills = true, .silent = true}, ""},
    };
    // This default would fill and bid 99, so the "no fill, no bid" of the first case shows that
    // the unit's own setting wins.
    ads.setDefault({.fills = true, .price = 99});
    for (const auto& test : cases) {
        ads.set("full", test.behaviour);
        call("preload", {"full"});
        call("bidQueryPrice", {"full", 0.0});
        call("notifyAddRequestTiming", {"full", 1});
        EXPECT_EQ(reportsWithin(0.9f), test.atOnce);
        EXPECT_EQ(reportsWithin(0.2f), test.later);
    }
}

TEST_F(StandInAds, AFullScreenAdStaysUntilItIsClosed) {
    // Without a fill the show is closed again at once, which leaves nothing to click, watch or
    // close.
    call("show", {"video"});
    EXPECT_EQ(reportsWithin(), "pause, show, closed");
    EXPECT_FALSE(ads.click() || ads.watchToEnd() || ads.close());

    // The reward depends on the unit as well as on the setting: "full" gives none even when
    // rewards is true.
    const std::tuple<const char*, bool, const char*> cases[] = {{"video", true, "click video, reward, closed"},
                                                                {"video", false, "click video, closed"},
                                                                {"full", true, "click full, closed"}};
    for (const auto& [id, rewards, reports] : cases) {
        ads.setDefault({.fills = true, .rewards = rewards});
        call("show", {id});
        EXPECT_EQ(reportsWithin(2), "pause, show");
        // The ad is watched to its end twice, yet the reports hold one reward.
        EXPECT_TRUE(ads.click() && ads.watchToEnd() && ads.watchToEnd() && ads.close());
        EXPECT_EQ(reportsWithin(), reports);
    }

    // With closesAfter the ad ends by itself between 0.9 and 1.1 seconds, and the reward is still
    // given before it closes.
    ads.setDefault({.fills = true, .price = 4, .reportsPaidEvent = true, .closesAfter = 1});
    call("show", {"video"});
    EXPECT_EQ(reportsWithin(0.9f), "pause, show, paid 4");
    EXPECT_EQ(reportsWithin(0.2f), "reward, closed");
    EXPECT_FALSE(ads.fullScreenAd());
}

TEST_F(StandInAds, ABannerIsSwitchedAndNeverClosed) {
    ads.setDefault({.fills = true});
    call("show", {"strip"});
    EXPECT_TRUE(ads.clickBanner());
    // A hidden banner is kept: showBanner brings back the same unit, with no second "show" among
    // the reports below.
    call("hideBanner", {"strip"});
    EXPECT_FALSE(ads.banner() || ads.fullScreenAd());
    call("showBanner", {"strip"});
    EXPECT_EQ(ads.banner().value().id, "strip");
    EXPECT_EQ(reportsWithin(), "show, click strip");
}

TEST_F(StandInAds, ConsentIsAskedUntilItIsSettledAndThenOnlyOnRequest) {
    ads.setAsksForConsent(true);
    call("nativeAutoShowGDPR");
    EXPECT_EQ(reportsWithin(), "");
    EXPECT_TRUE(ads.answerConsent());
    EXPECT_EQ(reportsWithin(), "consent");

    java.restart();
    // Asking is switched on again, so the immediate report can only come from the consent that was
    // settled before the restart. A manual request opens the dialog all the same.
    ads.setAsksForConsent(true);
    call("nativeAutoShowGDPR");
    EXPECT_EQ(reportsWithin(), "consent");
    call("nativeManualShowGDPR");
    EXPECT_TRUE(ads.showsConsentDialog());
}

TEST_F(StandInAds, RemoteValuesCanBeSet) {
    setRemoteValue("text", "{}");
    setRemoteValue("number", 2.5);
    EXPECT_EQ(call("getGoogleRemoteConfigString", {"text"}).as<std::string>(), "{}");
    EXPECT_EQ(call("getGoogleRemoteConfigDouble", {"number"}), 2.5);
    // The fraction is dropped, and a name that was never set reads as false.
    EXPECT_EQ(call("getGoogleRemoteConfigLong", {"number"}), 2);
    EXPECT_EQ(call("getGoogleRemoteConfigBool", {"missing"}), false);
}
