#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Platform/JavaClass.h"
#include "gorvan_sdk/GorVanClass/Platform/PlatformResults.h"

#include <functional>
#include <mutex>

/// The SDK's one way to the Java side. Every operation is one synchronous call on the caller's thread; a missing Java
/// method gives 0, false or the empty text. Most operations call the Java method of their own name.
class GorvanPlatform : public gorvan::Singleton<GorvanPlatform> {
public:
    using DialogCallback = std::function<void(int button)>;
    using SaveCallback = std::function<void(const GorvanSDK::SaveSnapshotResult&)>;
    using LoadCallback = std::function<void(const GorvanSDK::LoadSnapshotResult&)>;
    using LoginCallback = std::function<void(GorvanSDK::ThirdPartyLogInResult)>;

    // Requests that are answered later. One callback of each kind waits; a new request drops it unheard. Dialog and
    // snapshot callbacks run on the Java thread that answers, login callbacks on the main thread.
    void showDialog(const std::string& title, const std::string& message, const std::vector<std::string>& buttons,
                    DialogCallback callback);
    void loadSnapshot(const std::string& name, LoadCallback callback);
    void saveSnapshot(bool force, const std::string& name, const std::string& description, std::int64_t progress,
                      const std::string& data, std::int64_t lastSyncTime, std::int64_t playedMilliseconds,
                      SaveCallback callback);
    void checkGameServiceLoginStatus(LoginCallback callback);
    void tryGameServiceLogin(LoginCallback callback);

    // The answers: each runs the waiting callback, once.
    void dialogCallback(int button);
    void saveSnapshotCallback(const GorvanSDK::SaveSnapshotResult& result);
    void loadSnapshotCallback(const GorvanSDK::LoadSnapshotResult& result);
    void gameServiceLoginCallback(const GorvanSDK::ThirdPartyLogInResult& result);

    // The device and the app.
    static int getAndroidAPIVersion() { return kJava.ask<int>(__func__); }
    static std::string getAndroidVersion() { return kJava.ask<std::string>(__func__); }
    static std::string getDeviceResolution() { return kJava.ask<std::string>(__func__); }
    static std::string getDeviceName() { return kJava.ask<std::string>(__func__); }
    static std::string getPackageName() { return kJava.ask<std::string>(__func__); }
    static int getAppVersion() { return kJava.ask<int>(__func__); }
    static std::string getCountryCode() { return kJava.ask<std::string>(__func__); }
    static std::string getDeviceCountryCode() { return kJava.ask<std::string>(__func__); }
    static std::string getScreenOrientation() { return kJava.ask<std::string>(__func__); }
    static int getTotalMemory() { return kJava.ask<int>(__func__); }
    static int getAvailableMemory() { return kJava.ask<int>(__func__); }
    static int getLocalTimeZoneHour() { return kJava.ask<int>(__func__); }
    static std::string getHttpUserAgent() { return kJava.ask<std::string>(__func__); }
    static std::string getGoogleS2SAgent() { return kJava.ask<std::string>(__func__); }
    static std::string getLocalSharedDeviceId() { return kJava.ask<std::string>(__func__); }
    static std::int64_t getInstallTime() { return static_cast<std::int64_t>(kJava.ask<double>(__func__)); }
    static bool isNetworkAvailable() { return kJava.ask<bool>(__func__); }
    static bool isInstalledApp(const std::string& packageName) { return kJava.ask<bool>(__func__, packageName); }
    static bool is3rdAppMusicPlaying() { return kJava.ask<bool>(__func__); }
    static bool isPrivacySettingsButtonEnabled() { return kJava.ask<bool>(__func__); }

    // Where the install came from.
    static std::string getUserChannel() { return kJava.ask<std::string>(__func__); }
    static std::string getUserSubChannel() { return kJava.ask<std::string>(__func__); }
    static std::string getSubChannel() { return kJava.ask<std::string>(__func__); }
    static std::string getInstallReferrer() { return kJava.ask<std::string>(__func__); }
    static int getReferrerMaxLevel() { return kJava.ask<int>(__func__); }

    // Store pages, rating, update prompts and mail.
    static void showMarket(const std::string& packageName);
    static void showMarketForGorvan(const std::string& packageName);
    static void showSelfMarket();
    static void showEvaluate() { kJava.run(__func__); }
    static void showUpdateGameDialog(const std::string& packageName, bool force) {
        kJava.run(__func__, packageName, force);
    }
    static void forceUpdateGame(const std::string& packageName) { kJava.run(__func__, packageName); }
    static void sendMail(const std::string& address, const std::string& subject, const std::string& body) {
        kJava.run(__func__, address, subject, body);
    }

    // Notices of the app's state.
    static void setCanShowAdXall() { kJava.run(__func__); }
    static void setLoadingFinished() { kJava.run(__func__); }
    static void setGameLaunchFinished() { kJava.run(__func__); }
    static void requestDeviceId() { kJava.run(__func__); }
    static void setMultipleTouchEnabled(bool enabled) { kJava.run(__func__, enabled); }
    static void setReturnUserGroup(int group) { kJava.run(__func__, group); }
    static void setLogMode(bool on) { kJava.run(__func__, on); }
    static void showGDPRPrivacySettings() { kJava.run("showPrivacySettings"); }
    static void restartApplication(int mode) { kJava.run(__func__, mode); }
    static void convertOldKVData();

    // The Java side's key-value store, and the file of the engine's own.
    static void setIntForKey(const std::string& key, int value) { kJava.run(__func__, key, value); }
    static int getIntForKey(const std::string& key, int fallback) { return kJava.ask<int>(__func__, key, fallback); }
    static void setStringForKey(const std::string& key, const std::string& value) { kJava.run(__func__, key, value); }
    static std::string getStringForKey(const std::string& key) { return kJava.ask<std::string>(__func__, key); }
    static void setBoolForKey(const std::string& key, bool value) { kJava.run(__func__, key, value); }
    static bool getBoolForKey(const std::string& key) { return kJava.ask<bool>(__func__, key); }
    static void setLongForKey(const std::string& key, std::int64_t value) {
        kJava.run(__func__, key, static_cast<int>(value));
    }
    static std::int64_t getLongForKey(const std::string& key) { return kJava.ask<std::int64_t>(__func__, key); }
    static int getLongForKey(const std::string& key, int fallback) { return kJava.ask<int>(__func__, key, fallback); }
    static std::string getUserDefaultFilePath() { return kJava.ask<std::string>(__func__); }
    static bool prepareReloadUserDefault() { return kJava.ask<bool>(__func__); }
    static void wroteToUserDefaultFileSuccess() { kJava.run(__func__); }
    static void wroteToUserDefaultFileFailed() { kJava.run(__func__); }

    // Remote configuration.
    static std::string getGoogleRemoteConfigString(const std::string& key) {
        return kJava.ask<std::string>(__func__, key);
    }
    static bool getGoogleRemoteConfigBool(const std::string& key) { return kJava.ask<bool>(__func__, key); }
    static std::int64_t getGoogleRemoteConfigLong(const std::string& key) {
        return kJava.ask<std::int64_t>(__func__, key);
    }
    static double getGoogleRemoteConfigDouble(const std::string& key) { return kJava.ask<double>(__func__, key); }
    static void remoteConfigFetchAndActivate() { kJava.run(__func__); }

    // Analytics and attribution events.
    static void SetGoogleAnalyticsUserID(const std::string& userId) { kJava.run(__func__, userId); }
    static void SendGoogleAnalyticsEventLog(const std::string& name, const std::string& parameters) {
        kJava.run(__func__, name, parameters);
    }
    static void sendFirebaseOnAdShowEvent(const std::string& platform, const std::string& format,
                                          const std::string& unit, float value) {
        kJava.run("sendOnAdShowEvent", platform, format, unit, value);
    }
    static void sendFacebookIAAEvent(float value) { kJava.run(__func__, value); }
    static void UserAdWorthEventAllIn1(int kind, float value) { kJava.run("EventUserAdWorthEventAllIn1", kind, value); }
    static void UserLogCustomerEvent(const std::string& name, float value, const engine::Json::Object& parameters) {
        kJava.run("logFacebookCustomEvent", name, value, engine::Json(parameters).dump(engine::Json::Layout::Spaced));
    }
    static void UserLogCustomerEvent(const std::string& name, const engine::Json::Object& parameters) {
        kJava.run("EventUserLogCustomerEvent", name, engine::Json(parameters).dump(engine::Json::Layout::Spaced));
    }
    static void initTiktokSDK(const std::string& appId, const std::string& ttAppId) {
        kJava.run(__func__, appId, ttAppId);
    }
    static void sendTiktokEvent(const std::string& name, float value) { kJava.run(__func__, name, value); }
    static void sendAdjustPriceEvent(const std::string& eventToken, float value) {
        kJava.run("sendAdjustAWEEvent", eventToken, value);
    }
    static void sendAdjustAdRevenue(float ecpm, const std::string& network, const std::string& unit,
                                    const std::string& placement) {
        kJava.run(__func__, ecpm / kShowsPerEcpm, network, unit, placement);
    }
    static void logIAPEventFacebook(double value, const std::string& currency) { kJava.run(__func__, value, currency); }
    static void logIAPEventFirebase(double value) { kJava.run(__func__, value); }

    // Saved games.
    static void showSavedGameUI() { kJava.run(__func__); }

    // Values of the retention report, beside which these and `handSendReturnRequest` are defined.
    static void setReturnIntSpareListForIndex(int index, int value);
    static void setReturnLevelType(int levelType);
    static void resetReturnSendDay();

    // These serve only the other mobile platform.
    static bool isIOSUserAllowATT() { return true; }
    static void requestATTPermission() {}
    static int getATTAuthorizationStatus() { return kTrackingAuthorized; }
    static void openSafariForMigration(const std::string& /*query*/, const std::string& /*url*/) {}

    // For callers outside this repository.
    static void UserAdWorthLogCustomerEvent(const std::string& name, const std::string& text) {
        kJava.run("EventUserAdWorthLogCustomerEvent", name, text);
    }
    static void UserAdWorthGet0005() { kJava.run("EventUserAdWorthGet0005"); }
    static void UserAdWorthChanged(float value) { kJava.run("EventUserAdWorthChanged", value); }
    static void UserDay0Mins20() { kJava.run("EventUserDay0Mins20"); }
    static void UserDay0Mins40() { kJava.run("EventUserDay0Mins40"); }
    static void UserDay0Mins60() { kJava.run("EventUserDay0Mins60"); }
    static void UserDay1Mins120() { kJava.run("EventUserDay1Mins120"); }
    static void UserEvery10Mins() { kJava.run("EventUserEvery10Mins"); }
    static void UserDay1Login() { kJava.run("EventUserDay1Login"); }
    static void UserAdWorthTest11111() { kJava.run("sendEventUserAdWorthTest11111"); }
    static void UserAdWorthTest22222() { kJava.run("sendEventUserAdWorthTest22222"); }
    static void UserAdWorthTest33333() { kJava.run("sendEventUserAdWorthTest33333"); }
    static void UserAdWorthTest44444() { kJava.run("sendEventUserAdWorthTest44444"); }
    static void UserAdWorthTest55555() { kJava.run("sendEventUserAdWorthTest55555"); }
    static void handSendReturnRequest();

    // For the other mobile platform too.
    static std::string getIOSBundleId() { return getPackageName(); }
    static std::string getIOSOpenUUID() { return {}; }
    static std::int64_t getIOSDateForKey(const std::string&) { return 0; }
    static std::string iosURLEncode(const std::string& text) { return text; }
    static void logInitiateCheckoutEvent(double, const std::string&) {}
    static void logStartTrialEvent(const std::string&, const std::string&, double) {}
    static void logSubscribeEvent(const std::string&, const std::string&, double) {}
    static void logAchieveLevelEvent(const std::string&) {}
    static void logRewardAdClickEvent() {}
    static void logRewardAdImpressionEvent() {}
    static void logCustomuzeEvent(const std::string&) {}

private:
    static constexpr gorvan::JavaClass kJava{"common/platform"};
    static constexpr int kTrackingAuthorized = 3;
    static constexpr float kShowsPerEcpm = 1000;

    /// Returns what waited in the slot, so that it is run or destroyed outside the lock.
    template <class Callback>
    Callback exchange(Callback& slot, Callback next = {});

    std::mutex _mutex;
    DialogCallback _dialogSlot;
    SaveCallback _saveSlot;
    LoadCallback _loadSlot;
    LoginCallback _loginSlot;
};
