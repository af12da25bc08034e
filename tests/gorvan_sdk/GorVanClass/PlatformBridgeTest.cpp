#include "engine/base/MainThread.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Director.h"
#include "engine/scene/View.h"
#include "gorvan_sdk/GorVanClass/Config/KivGoogleRemoteConfig.h"
#include "gorvan_sdk/GorVanClass/Platform/AdConditionGameResume.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/java/CallEach.h"
#include "tests/support/java/JavaSide.h"

#include <gmock/gmock.h>

#include <thread>

using namespace engine;
using namespace testing;
using namespace std::string_literals;
using java::Arguments;

namespace {

struct PlatformBridge : Test {
    support::JavaSide java;
    GorvanPlatform& platform = *GorvanPlatform::getInstance();
};

void callFromJavaThread(const std::string& native, const Arguments& arguments) {
    std::thread([&] { java::callNative(native, arguments); }).join();
}

} // namespace

TEST_F(PlatformBridge, EveryOperationFindsItsOwnJavaMethod) {
    using P = GorvanPlatform;
    const support::LogCapture log;
    support::callEach(
        P::getAndroidAPIVersion, P::getAndroidVersion, P::getDeviceResolution, P::getDeviceName, P::getPackageName,
        P::getAppVersion, P::getCountryCode, P::getDeviceCountryCode, P::getScreenOrientation, P::getTotalMemory,
        P::getAvailableMemory, P::getLocalTimeZoneHour, P::getHttpUserAgent, P::getGoogleS2SAgent,
        P::getLocalSharedDeviceId, P::getInstallTime, P::isNetworkAvailable, P::isInstalledApp, P::is3rdAppMusicPlaying,
        P::isPrivacySettingsButtonEnabled, P::getUserChannel, P::getUserSubChannel, P::getSubChannel,
        P::getInstallReferrer, P::getReferrerMaxLevel, P::showMarket, P::showMarketForGorvan, P::showSelfMarket,
        P::showEvaluate, P::showUpdateGameDialog, P::forceUpdateGame, P::sendMail, P::setCanShowAdXall,
        P::setLoadingFinished, P::setGameLaunchFinished, P::requestDeviceId, P::setMultipleTouchEnabled,
        P::setReturnUserGroup, P::setLogMode, P::showGDPRPrivacySettings, P::restartApplication, P::convertOldKVData,
        P::setIntForKey, P::getIntForKey, P::setStringForKey, P::getStringForKey, P::setBoolForKey, P::getBoolForKey,
        P::setLongForKey, P::getUserDefaultFilePath, P::prepareReloadUserDefault, P::wroteToUserDefaultFileSuccess,
        P::wroteToUserDefaultFileFailed, P::getGoogleRemoteConfigString, P::getGoogleRemoteConfigBool,
        P::getGoogleRemoteConfigLong, P::getGoogleRemoteConfigDouble, P::remoteConfigFetchAndActivate,
        P::SetGoogleAnalyticsUserID, P::SendGoogleAnalyticsEventLog, P::sendFirebaseOnAdShowEvent,
        P::sendFacebookIAAEvent, P::UserAdWorthEventAllIn1, P::UserAdWorthLogCustomerEvent, P::UserAdWorthGet0005,
        P::UserAdWorthChanged, P::UserDay0Mins20, P::UserDay0Mins40, P::UserDay0Mins60, P::UserDay1Mins120,
        P::UserEvery10Mins, P::UserDay1Login, P::UserAdWorthTest11111, P::UserAdWorthTest22222, P::UserAdWorthTest33333,
        P::UserAdWorthTest44444, P::UserAdWorthTest55555, P::initTiktokSDK, P::sendTiktokEvent, P::sendAdjustPriceEvent,
        P::sendAdjustAdRevenue, P::logIAPEventFacebook, P::logIAPEventFirebase, P::showSavedGameUI);
    P::getLongForKey("k");
    P::getLongForKey("k", 1);
    P::UserLogCustomerEvent("e", {});
    P::UserLogCustomerEvent("e", 1, {});
    platform.showDialog("", "", {}, {});
    platform.loadSnapshot("", {});
    for (const bool force : {false, true})
        platform.saveSnapshot(force, "", "", 0, "", 0, 0, {});
    platform.checkGameServiceLoginStatus({});
    platform.tryGameServiceLogin({});

    EXPECT_EQ(log.countOf("Java method"), 0) << PrintToString(log.lines());
    const auto called = java.calledMethods();
    EXPECT_THAT(called, SizeIs(94));
    EXPECT_THAT(std::set(called.begin(), called.end()), SizeIs(93)) << "only getLongForKey has two forms";
}

TEST_F(PlatformBridge, ConvertsWhatJavaTakesInAnotherForm) {
    java.answer("getInstallTime", -5.7);
    EXPECT_EQ(GorvanPlatform::getInstallTime(), -5);

    GorvanPlatform::sendAdjustAdRevenue(1500, "a", "b", "c");
    EXPECT_THAT(java.calls("sendAdjustAdRevenue"), ElementsAre(Arguments{1.5, "a", "b", "c"}));

    platform.saveSnapshot(true, "name", "12", 1, "a\0b"s, 2, 3, {});
    EXPECT_THAT(java.calls("forceSaveSnapshot"), ElementsAre(Arguments{"name", "12", 1, 2, 3, Bytes{'a', 0, 'b'}}));

    GorvanPlatform::showSelfMarket();
    EXPECT_FALSE(ad::AdConditionGameResume::shared()->isResumeCanShow());
}

TEST_F(PlatformBridge, OnlyTheLatestDialogHearsAndOnlyOnce) {
    std::vector<std::string> heard;
    const auto noteAs = [&](std::string name) {
        return [&heard, name](int button) { heard.push_back(name + std::to_string(button)); };
    };
    java.answer("showDialog", {});
    platform.showDialog("t", "m", {"a"}, noteAs("dropped"));
    platform.showDialog("t", "m", {"a"}, noteAs("latest"));
    callFromJavaThread("nativeDialogCallBack", {2});
    callFromJavaThread("nativeDialogCallBack", {1});

    java.answerBy("showDialog", [](const Arguments&) {
        callFromJavaThread("nativeDialogCallBack", {0});
        return java::JavaValue();
    });
    platform.showDialog("t", "m", {"a"}, noteAs("quick"));

    java.remove("showDialog");
    platform.showDialog("t", "m", {"a"}, noteAs("never shown"));
    callFromJavaThread("nativeDialogCallBack", {0});
    EXPECT_THAT(heard, ElementsAre("latest2", "quick0"));
}

TEST_F(PlatformBridge, ASnapshotComesBackByteForByteAfterSigningIn) {
    bool signedIn = false;
    GorvanSDK::SaveSnapshotResult saved;
    GorvanSDK::LoadSnapshotResult loaded;
    platform.tryGameServiceLogin([&](const auto& result) { signedIn = result.success && isMainThread(); });
    platform.saveSnapshot(false, "save", "7", 7, "a\0b"s, 0, 1000, [&](const auto& result) { saved = result; });
    platform.loadSnapshot("save", [&](const auto& result) { loaded = result; });
    runPostedFunctions();
    runPostedFunctions();

    EXPECT_TRUE(signedIn);
    EXPECT_TRUE(saved.success && !saved.onConflict);
    EXPECT_THAT(loaded, FieldsAre(true, _, "save", _, 7, saved.savedTime, "a\0b"s));
}

TEST_F(PlatformBridge, JavaThreadsReachTheGameOnlyThroughTheMainThread) {
    std::vector<std::string> payloads;
    EventDispatcher::getInstance()->addCustomListener(
        "a", [&](const CustomEvent& event) { payloads.push_back(*static_cast<std::string*>(event.userData)); });
    callFromJavaThread("nativeSendMessage2Cpp", {"a", "before there is a view"});
    runPostedFunctions();

    Director::getInstance()->setView(View::create("test"));
    callFromJavaThread("nativeSendMessage2Cpp", {"a", "b"});
    callFromJavaThread("nativeGorvanRequestInterstitialAdMapCallback", {"device"});
    EXPECT_THAT(payloads, IsEmpty());
    EXPECT_EQ(java::callNative("nativeIsGorvanHasDeviceId"), java::JavaValue(false));

    runPostedFunctions();
    EXPECT_THAT(payloads, ElementsAre("b"));
    EXPECT_EQ(GorvanFile::getInstance()->getDeviceId(), "device");
    EXPECT_EQ(java::callNative("nativeIsGorvanHasDeviceId"), java::JavaValue(true));
}

TEST_F(PlatformBridge, ARemoteConfigCallbackMayStartTheNextFetch) {
    java.answer("remoteConfigFetchAndActivate", {});
    auto* config = kivgoogle::KivGoogleRemoteConfig::getInstance();
    const auto finishFetch = [] {
        callFromJavaThread("nativeRemoteConfigFetchComplete", {});
        runPostedFunctions();
    };
    std::string heard;
    config->registeFetchCallBack([&] {
        heard += "1";
        config->forchFetchAndActive([&] { heard += "2"; });
    });
    finishFetch();
    EXPECT_EQ(heard, "1");
    finishFetch();
    config->registeFetchCallBack([&] { heard += "3"; });
    EXPECT_EQ(heard, "123");
}

TEST_F(PlatformBridge, AFailedAssertionEndsTheAppWhenThePlayerHasReadIt) {
    QZASSERT(true, "holds", AssertLevel::Dialog);
    QZASSERT(false, "silent", AssertLevel::Silent);
    QZASSERT(false, "out of cheese", AssertLevel::Dialog);
    EXPECT_THAT(java.calls("showDialog"),
                ElementsAre(Arguments{"Assertion failed!", "out of cheese", java::JavaValue::Strings{"退出"}}));
    EXPECT_EXIT(platform.dialogCallback(0), ExitedWithCode(EXIT_FAILURE), "out of cheese");
}
