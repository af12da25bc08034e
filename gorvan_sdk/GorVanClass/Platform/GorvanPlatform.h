#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Platform/PlatformResults.h"

#include <functional>
#include <mutex>

/// The SDK's one way to the Java side. Every operation is one synchronous call on the caller's thread; a missing Java
/// method gives 0, false or the empty text.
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
    static int getAndroidAPIVersion();
    static std::string getAndroidVersion();
    static std::string getDeviceResolution();
    static std::string getDeviceName();
    static std::string getPackageName();
    static int getAppVersion();
    static std::string getCountryCode();
    static std::string getDeviceCountryCode();
    static std::string getScreenOrientation();
    static int getTotalMemory();
    static int getAvailableMemory();
    static int getLocalTimeZoneHour();
    static std::string getHttpUserAgent();
    static std::string getGoogleS2SAgent();
    static std::string getLocalSharedDeviceId();
    static std::int64_t getInstallTime();
    static bool isNetworkAvailable();
    static bool isInstalledApp(const std::string& packageName);
    static bool is3rdAppMusicPlaying();
    static bool isPrivacySettingsButtonEnabled();

    // Where the install came from.
    static std::string getUserChannel();
    static std::string getUserSubChannel();
    static std::string getSubChannel();
    static std::string getInstallReferrer();
    static int getReferrerMaxLevel();

    // Store pages, rating, update prompts and mail.
    static void showMarket(const std::string& packageName);
    static void showMarketForGorvan(const std::string& packageName);
    static void showSelfMarket();
    static void showEvaluate();
    static void showUpdateGameDialog(const std::string& packageName, bool force);
    static void forceUpdateGame(const std::string& packageName);
    static void sendMail(const std::string& address, const std::string& subject, const std::string& body);

    // Notices of the app's state.
    static void setCanShowAdXall();
    static void setLoadingFinished();
    static void setGameLaunchFinished();
    static void requestDeviceId();
    static void setMultipleTouchEnabled(bool enabled);
    static void setReturnUserGroup(int group);
    static void setLogMode(bool on);
    static void showGDPRPrivacySettings();
    static void restartApplication(int mode);
    static void convertOldKVData();

    // The Java side's key-value store, and the file of the engine's own.
    static void setIntForKey(const std::string& key, int value);
    static int getIntForKey(const std::string& key, int fallback);
    static void setStringForKey(const std::string& key, const std::string& value);
    static std::string getStringForKey(const std::string& key);
    static void setBoolForKey(const std::string& key, bool value);
    static bool getBoolForKey(const std::string& key);
    static void setLongForKey(const std::string& key, std::int64_t value);
    static std::int64_t getLongForKey(const std::string& key);
    static int getLongForKey(const std::string& key, int fallback);
    static std::string getUserDefaultFilePath();
    static bool prepareReloadUserDefault();
    static void wroteToUserDefaultFileSuccess();
    static void wroteToUserDefaultFileFailed();

    // Remote configuration.
    static std::string getGoogleRemoteConfigString(const std::string& key);
    static bool getGoogleRemoteConfigBool(const std::string& key);
    static std::int64_t getGoogleRemoteConfigLong(const std::string& key);
    static double getGoogleRemoteConfigDouble(const std::string& key);
    static void remoteConfigFetchAndActivate();

    // Analytics and attribution events.
    static void SetGoogleAnalyticsUserID(const std::string& userId);
    static void SendGoogleAnalyticsEventLog(const std::string& name, const std::string& parameters);
    static void sendFirebaseOnAdShowEvent(const std::string& platform, const std::string& format,
                                          const std::string& unit, float value);
    static void sendFacebookIAAEvent(float value);
    static void UserAdWorthEventAllIn1(int kind, float value);
    static void UserLogCustomerEvent(const std::string& name, float value, const engine::Json::Object& parameters);
    static void UserLogCustomerEvent(const std::string& name, const engine::Json::Object& parameters);
    static void initTiktokSDK(const std::string& appId, const std::string& ttAppId);
    static void sendTiktokEvent(const std::string& name, float value);
    static void sendAdjustPriceEvent(const std::string& eventToken, float value);
    static void sendAdjustAdRevenue(float ecpm, const std::string& network, const std::string& unit,
                                    const std::string& placement);
    static void logIAPEventFacebook(double value, const std::string& currency);
    static void logIAPEventFirebase(double value);

    // Saved games.
    static void showSavedGameUI();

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
    static void UserAdWorthLogCustomerEvent(const std::string& name, const std::string& text);
    static void UserAdWorthGet0005();
    static void UserAdWorthChanged(float value);
    static void UserDay0Mins20();
    static void UserDay0Mins40();
    static void UserDay0Mins60();
    static void UserDay1Mins120();
    static void UserEvery10Mins();
    static void UserDay1Login();
    static void UserAdWorthTest11111();
    static void UserAdWorthTest22222();
    static void UserAdWorthTest33333();
    static void UserAdWorthTest44444();
    static void UserAdWorthTest55555();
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
    static constexpr int kTrackingAuthorized = 3;

    /// Returns what waited in the slot, so that it is run or destroyed outside the lock.
    template <class Callback>
    Callback exchange(Callback& slot, Callback next = {});

    std::mutex _mutex;
    DialogCallback _dialogSlot;
    SaveCallback _saveSlot;
    LoadCallback _loadSlot;
    LoginCallback _loginSlot;
};
