/*
 * Answers the static methods of the class that kPlatformClass names: facts about device and app,
 * dialogs and store pages, a key-value store, and reports that get no answer. Four lists of rows
 * are built and registered together. Some facts are fixed while the rows are built, others are
 * looked up on each call. Requests that Java answers later return at once, and their reply reaches
 * the game as a call to a native in a later frame. Two stores are involved: one for the device's
 * own facts, one for the keys that the game sets.
 */
#include "engine/base/Clock.h"
#include "engine/base/Device.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "engine/files/Settings.h"
#include "java/standin/JavaClasses.h"
#include "java/standin/Natives.h"
#include "java/standin/Store.h"

using namespace engine;

namespace java::standin {
namespace {

using Rows = std::vector<MethodTable::Row>;

/// Analytics and install sources: heard, and answered with nothing.
Rows idleMethods() {
    // These rows are needed although they do nothing: looking up a method that the table lacks
    // raises a Java exception.
    return {
        {"is3rdAppMusicPlaying", "()Z"},
        {"isPrivacySettingsButtonEnabled", "()Z"},
        {"getUserChannel", "()Ljava/lang/String;"},
        {"getUserSubChannel", "()Ljava/lang/String;"},
        {"getSubChannel", "()Ljava/lang/String;"},
        {"getInstallReferrer", "()Ljava/lang/String;"},
        {"getReferrerMaxLevel", "()I"},
        {"showSelfMarket", "()V"},
        {"showEvaluate", "()V"},
        {"setCanShowAdXall", "()V"},
        {"setLoadingFinished", "()V"},
        {"setGameLaunchFinished", "()V"},
        {"setMultipleTouchEnabled", "(Z)V"},
        {"setReturnUserGroup", "(I)V"},
        {"setLogMode", "(Z)V"},
        {"showPrivacySettings", "()V"},
        {"convertOldKVData", "()V"},
        {"SetGoogleAnalyticsUserID", "(Ljava/lang/String;)V"},
        {"SendGoogleAnalyticsEventLog", "(Ljava/lang/String;Ljava/lang/String;)V"},
        {"sendOnAdShowEvent", "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;F)V"},
        {"sendFacebookIAAEvent", "(F)V"},
        {"EventUserAdWorthEventAllIn1", "(IF)V"},
        {"logFacebookCustomEvent", "(Ljava/lang/String;FLjava/lang/String;)V"},
        {"EventUserLogCustomerEvent", "(Ljava/lang/String;Ljava/lang/String;)V"},
        {"EventUserAdWorthLogCustomerEvent", "(Ljava/lang/String;Ljava/lang/String;)V"},
        {"EventUserAdWorthGet0005", "()V"},
        {"EventUserAdWorthChanged", "(F)V"},
        {"EventUserDay0Mins20", "()V"},
        {"EventUserDay0Mins40", "()V"},
        {"EventUserDay0Mins60", "()V"},
        {"EventUserDay1Mins120", "()V"},
        {"EventUserEvery10Mins", "()V"},
        {"EventUserDay1Login", "()V"},
        {"sendEventUserAdWorthTest11111", "()V"},
        {"sendEventUserAdWorthTest22222", "()V"},
        {"sendEventUserAdWorthTest33333", "()V"},
        {"sendEventUserAdWorthTest44444", "()V"},
        {"sendEventUserAdWorthTest55555", "()V"},
        {"initTiktokSDK", "(Ljava/lang/String;Ljava/lang/String;)V"},
        {"sendTiktokEvent", "(Ljava/lang/String;F)V"},
        {"sendAdjustAWEEvent", "(Ljava/lang/String;F)V"},
        {"sendAdjustAdRevenue", "(FLjava/lang/String;Ljava/lang/String;Ljava/lang/String;)V"},
        {"logIAPEventFacebook", "(DLjava/lang/String;)V"},
        {"logIAPEventFirebase", "(D)V"},
        {"showSavedGameUI", "()V"},
    };
}

// Makes a random id in the 8-4-4-4-12 layout of a UUID: each x becomes a hexadecimal digit and the
// dashes stay. No digit is set aside for a UUID version.
std::string newDeviceId() {
    Random random(Random::freshSeed());
    std::string id = "xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx";
    for (char& c : id) {
        if (c == 'x')
            c = "0123456789abcdef"[random.below(16)];
    }
    return id;
}

// Width and height without decimals, such as "720x1280", read from the device on each call so that
// a changed display size shows.
JavaValue resolution(const Arguments&) {
    const Size size = Device::current().displaySize;
    return format("%.0fx%.0f", size.width, size.height);
}

// tm_gmtoff is the offset from UTC in seconds, daylight saving time included: 7200 gives 2. The
// division drops part of an hour, so 19800 (5:30) gives 5 and -12600 (-3:30) gives -3.
JavaValue timeZoneHour(const Arguments&) {
    constexpr int kSecondsPerHour = 60 * 60;
    return Clock::localTime(Clock::now()).tm_gmtoff / kSecondsPerHour;
}

// Just the app itself counts as installed; any other package name gives false.
JavaValue isOwnPackage(const Arguments& arguments) {
    return arguments[0] == Device::current().packageName;
}

// What is passed to always() or answersWith() is fixed here, so deviceId and installTime must be
// in the store before this runs. Resolution, package name and time zone are looked up per call.
// requestDeviceId returns nothing itself: the id follows as the argument of a native.
Rows deviceMethods(const Host& host, const Store& own) {
    // API level 34 is Android 14, so this number and the "14" below have to change together.
    constexpr int kApiLevel = 34;
    constexpr int kMemoryMegabytes = 4096;
    constexpr const char* kUserAgent = "Mozilla/5.0 (Linux)";
    return {
        {"getAndroidAPIVersion", "()I", always(kApiLevel)},
        {"getAndroidVersion", "()Ljava/lang/String;", always("14")},
        {"getDeviceResolution", "()Ljava/lang/String;", resolution},
        {"getDeviceName", "()Ljava/lang/String;", always("Desktop")},
        {"getPackageName", "()Ljava/lang/String;", [](const Arguments&) { return Device::current().packageName; }},
        {"getAppVersion", "()I", always(host.appVersion)},
        {"getCountryCode", "()Ljava/lang/String;", always(host.country)},
        {"getDeviceCountryCode", "()Ljava/lang/String;", always(host.country)},
        {"getScreenOrientation", "()Ljava/lang/String;", always("portrait")},
        {"getTotalMemory", "()I", always(kMemoryMegabytes)},
        {"getAvailableMemory", "()I", always(kMemoryMegabytes / 2)},
        {"getLocalTimeZoneHour", "()I", timeZoneHour},
        {"getHttpUserAgent", "()Ljava/lang/String;", always(kUserAgent)},
        {"getGoogleS2SAgent", "()Ljava/lang/String;", always(kUserAgent)},
        {"getLocalSharedDeviceId", "()Ljava/lang/String;", always(own.text("deviceId"))},
        {"getInstallTime", "()D", always(own.number("installTime"))},
        {"isNetworkAvailable", "()Z", always(true)},
        {"isInstalledApp", "(Ljava/lang/String;)Z", isOwnPackage},
        {"requestDeviceId", "()V", answersWith("nativeGorvanRequestInterstitialAdMapCallback", {own.text("deviceId")})},
    };
}

// Logs the dialog, shows it if the host can, and then answers the game with 0. The third argument
// reaches just the log, so the answer is the same whatever it lists.
void showDialog(const Host& host, const Arguments& arguments) {
    const auto title = arguments[0].as<std::string>();
    const auto message = arguments[1].as<std::string>();
    log::warn("Dialog: %s %s %s", title.c_str(), message.c_str(), arguments[2].describe().c_str());
    // The only button of an assertion ends the app: unanswered, the game goes on.
    if (title == "Assertion failed!")
        return;
    // showMessage returns when the dialog is dismissed, so the answer is queued after that.
    // Without it the answer is queued at once, and the game still gets its reply.
    if (host.showMessage)
        host.showMessage(title, message);
    callNativeLater("nativeDialogCallBack", {0});
}

Rows screenMethods(const Host& host) {
    // Copies quit out of host, because the row outlives this call. It may be empty; then the
    // request is just logged.
    const auto restart = [quit = host.quit](const Arguments&) {
        log::info("The game asks to be restarted, and ends");
        if (quit)
            quit();
    };
    return {
        {"showMarket", "(Ljava/lang/String;)V", logs("The store would open on")},
        {"showMarketForGorvan", "(Ljava/lang/String;)V", logs("The store would open on")},
        {"showUpdateGameDialog", "(Ljava/lang/String;Z)V", logs("An update would be offered (package, forced):")},
        {"forceUpdateGame", "(Ljava/lang/String;)V", logs("An update would be forced:")},
        {"sendMail", "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;)V", logs("A mail would be written:")},
        {"restartApplication", "(I)V", does(restart)},
        {"showDialog", "(Ljava/lang/String;Ljava/lang/String;[Ljava/lang/String;)V",
         does([host](const Arguments& arguments) { showDialog(host, arguments); })},
    };
}

// Builds the rows for the key-value methods. Their lambdas share ownership of the store, which
// therefore lives as long as a row that uses it.
Rows storeMethods(const std::shared_ptr<Store>& store) {
    // One setter serves strings, numbers and flags, as the store itself turns each value into
    // text.
    const auto set =
        does([store](const Arguments& arguments) { store->set(arguments[0].as<std::string>(), arguments[1]); });
    const auto text = [store](const Arguments& arguments) { return store->text(arguments[0].as<std::string>()); };
    // The second argument, where the signature has one, is the fallback for a key without a
    // number; otherwise that is 0. Flags can be read this way too, since the store gives 1 for
    // "true" and 0 for "false".
    const auto number = [store](const Arguments& arguments) {
        return store->number(arguments[0].as<std::string>(), arguments.size() > 1 ? arguments[1].as<int>() : 0);
    };
    // Raised by prepareReload and used up by reload. Both lambdas need the same flag, and
    // std::function needs lambdas that can be copied, which an atomic held directly would prevent;
    // hence the shared pointer.
    const auto isPrepared = std::make_shared<std::atomic<bool>>(false);
    const auto prepareReload = [isPrepared](const Arguments&) {
        // The flag goes up after the preparation has returned, so a reload on another thread
        // cannot overtake it.
        Settings::getInstance()->prepareReload();
        *isPrepared = true;
        return true;
    };
    // Java also hears when files were only staged. A reload then would lose the sets that the file lacks as yet.
    const auto reload = does([isPrepared](const Arguments&) {
        // exchange reads and lowers the flag in one step, so one preparation allows one reload,
        // even if two reports arrive at the same time. Reports of success and of failure are
        // treated alike.
        if (isPrepared->exchange(false))
            Settings::getInstance()->reload();
    });
    // The signatures decide the types, not the names: setLongForKey takes an int, and
    // getLongForKey returns a long without a fallback but an int with one.
    return {
        {"setIntForKey", "(Ljava/lang/String;I)V", set},
        {"getIntForKey", "(Ljava/lang/String;I)I", number},
        {"setStringForKey", "(Ljava/lang/String;Ljava/lang/String;)V", set},
        {"getStringForKey", "(Ljava/lang/String;)Ljava/lang/String;", text},
        {"getBoolForKey", "(Ljava/lang/String;)Z", number},
        {"setBoolForKey", "(Ljava/lang/String;Z)V", set},
        {"getLongForKey", "(Ljava/lang/String;)J", number},
        {"setLongForKey", "(Ljava/lang/String;I)V", set},
        {"getLongForKey", "(Ljava/lang/String;I)I", number},
        {"getUserDefaultFilePath", "()Ljava/lang/String;", always(Settings::getInstance()->folder())},
        {"prepareReloadUserDefault", "()Z", prepareReload},
        {"wroteToUserDefaultFileSuccess", "()V", reload},
        {"wroteToUserDefaultFileFailed", "()V", reload},
    };
}

} // namespace

// Prepares both stores and registers the rows. The device facts come first, because deviceMethods
// copies them into its answers.
void definePlatform(const Host& host, Store& own) {
    // An empty id marks the first start with this data folder. The id is written last: a run that
    // ends between the two sets finds it empty next time and writes both again.
    if (own.text("deviceId").empty()) {
        own.set("installTime", Clock::now());
        own.set("deviceId", newDeviceId());
    }
    // The game's keys get a file apart from the device's, so a key named "deviceId" set by the
    // game does not change the device's id.
    const auto store = std::make_shared<Store>(host.dataFolder + "/system/values.xml");
    for (const auto& rows : {idleMethods(), deviceMethods(host, own), screenMethods(host), storeMethods(store)})
        MethodTable::getInstance()->define(kPlatformClass, rows);
}

} // namespace java::standin
