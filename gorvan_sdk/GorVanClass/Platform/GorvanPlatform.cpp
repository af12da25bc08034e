#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"

#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/Platform/AdConditionGameResume.h"
#include "gorvan_sdk/GorVanClass/Platform/JavaClass.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

#include <utility>

namespace {

constexpr gorvan::JavaClass kJava("common/platform");
constexpr std::size_t kMaxDialogButtons = 3;
constexpr float kShowsPerEcpm = 1000;

/// The player did not ask for this pause, so no ad greets them when they come back.
template <class... Args>
void leaveForStore(const char* method, const Args&... args) {
    ad::AdConditionGameResume::shared()->pauseBySDK();
    kJava.run(method, args...);
}

} // namespace

template <class Callback>
Callback GorvanPlatform::exchange(Callback& slot, Callback next) {
    const std::lock_guard lock(_mutex);
    return std::exchange(slot, std::move(next));
}

void GorvanPlatform::showDialog(const std::string& title, const std::string& message,
                                const std::vector<std::string>& buttons, DialogCallback callback) {
    QZASSERT(buttons.size() <= kMaxDialogButtons, "原生弹窗框按钮数量不能超过3个");
    // The answer may come before the call returns, so the callback has to be waiting already.
    DialogCallback earlier = exchange(_dialogSlot, std::move(callback));
    if (!kJava.run("showDialog", title, message, buttons))
        exchange(_dialogSlot, std::move(earlier));
}

void GorvanPlatform::loadSnapshot(const std::string& name, LoadCallback callback) {
    exchange(_loadSlot, std::move(callback));
    kJava.run("loadDefaultSnapshot", name);
}

void GorvanPlatform::saveSnapshot(bool force, const std::string& name, const std::string& description,
                                  std::int64_t progress, const std::string& data, std::int64_t lastSyncTime,
                                  std::int64_t playedMilliseconds, SaveCallback callback) {
    exchange(_saveSlot, std::move(callback));
    kJava.run(force ? "forceSaveSnapshot" : "saveSnapshot", name, description, progress, lastSyncTime,
              playedMilliseconds, engine::toBytes(data));
}

void GorvanPlatform::checkGameServiceLoginStatus(LoginCallback callback) {
    exchange(_loginSlot, std::move(callback));
    kJava.run("checkGameServiceLoginStatus");
}

void GorvanPlatform::tryGameServiceLogin(LoginCallback callback) {
    exchange(_loginSlot, std::move(callback));
    kJava.run("tryGameServiceLogin");
}

void GorvanPlatform::dialogCallback(int button) {
    if (const auto callback = exchange(_dialogSlot))
        callback(button);
}

void GorvanPlatform::saveSnapshotCallback(const GorvanSDK::SaveSnapshotResult& result) {
    if (const auto callback = exchange(_saveSlot))
        callback(result);
}

void GorvanPlatform::loadSnapshotCallback(const GorvanSDK::LoadSnapshotResult& result) {
    if (const auto callback = exchange(_loadSlot))
        callback(result);
}

void GorvanPlatform::gameServiceLoginCallback(const GorvanSDK::ThirdPartyLogInResult& result) {
    if (const auto callback = exchange(_loginSlot))
        callback(result);
}

int GorvanPlatform::getAndroidAPIVersion() {
    return kJava.ask<int>("getAndroidAPIVersion");
}

std::string GorvanPlatform::getAndroidVersion() {
    return kJava.ask<std::string>("getAndroidVersion");
}

std::string GorvanPlatform::getDeviceResolution() {
    return kJava.ask<std::string>("getDeviceResolution");
}

std::string GorvanPlatform::getDeviceName() {
    return kJava.ask<std::string>("getDeviceName");
}

std::string GorvanPlatform::getPackageName() {
    return kJava.ask<std::string>("getPackageName");
}

int GorvanPlatform::getAppVersion() {
    return kJava.ask<int>("getAppVersion");
}

std::string GorvanPlatform::getCountryCode() {
    return kJava.ask<std::string>("getCountryCode");
}

std::string GorvanPlatform::getDeviceCountryCode() {
    return kJava.ask<std::string>("getDeviceCountryCode");
}

std::string GorvanPlatform::getScreenOrientation() {
    return kJava.ask<std::string>("getScreenOrientation");
}

int GorvanPlatform::getTotalMemory() {
    return kJava.ask<int>("getTotalMemory");
}

int GorvanPlatform::getAvailableMemory() {
    return kJava.ask<int>("getAvailableMemory");
}

int GorvanPlatform::getLocalTimeZoneHour() {
    return kJava.ask<int>("getLocalTimeZoneHour");
}

std::string GorvanPlatform::getHttpUserAgent() {
    return kJava.ask<std::string>("getHttpUserAgent");
}

std::string GorvanPlatform::getGoogleS2SAgent() {
    return kJava.ask<std::string>("getGoogleS2SAgent");
}

std::string GorvanPlatform::getLocalSharedDeviceId() {
    return kJava.ask<std::string>("getLocalSharedDeviceId");
}

std::int64_t GorvanPlatform::getInstallTime() {
    return static_cast<std::int64_t>(kJava.ask<double>("getInstallTime"));
}

bool GorvanPlatform::isNetworkAvailable() {
    return kJava.ask<bool>("isNetworkAvailable");
}

bool GorvanPlatform::isInstalledApp(const std::string& packageName) {
    return kJava.ask<bool>("isInstalledApp", packageName);
}

bool GorvanPlatform::is3rdAppMusicPlaying() {
    return kJava.ask<bool>("is3rdAppMusicPlaying");
}

bool GorvanPlatform::isPrivacySettingsButtonEnabled() {
    return kJava.ask<bool>("isPrivacySettingsButtonEnabled");
}

std::string GorvanPlatform::getUserChannel() {
    return kJava.ask<std::string>("getUserChannel");
}

std::string GorvanPlatform::getUserSubChannel() {
    return kJava.ask<std::string>("getUserSubChannel");
}

std::string GorvanPlatform::getSubChannel() {
    return kJava.ask<std::string>("getSubChannel");
}

std::string GorvanPlatform::getInstallReferrer() {
    return kJava.ask<std::string>("getInstallReferrer");
}

int GorvanPlatform::getReferrerMaxLevel() {
    return kJava.ask<int>("getReferrerMaxLevel");
}

void GorvanPlatform::showMarket(const std::string& packageName) {
    leaveForStore("showMarket", packageName);
}

void GorvanPlatform::showMarketForGorvan(const std::string& packageName) {
    leaveForStore("showMarketForGorvan", packageName);
}

void GorvanPlatform::showSelfMarket() {
    leaveForStore("showSelfMarket");
}

void GorvanPlatform::showEvaluate() {
    kJava.run("showEvaluate");
}

void GorvanPlatform::showUpdateGameDialog(const std::string& packageName, bool force) {
    kJava.run("showUpdateGameDialog", packageName, force);
}

void GorvanPlatform::forceUpdateGame(const std::string& packageName) {
    kJava.run("forceUpdateGame", packageName);
}

void GorvanPlatform::sendMail(const std::string& address, const std::string& subject, const std::string& body) {
    kJava.run("sendMail", address, subject, body);
}

void GorvanPlatform::setCanShowAdXall() {
    kJava.run("setCanShowAdXall");
}

void GorvanPlatform::setLoadingFinished() {
    kJava.run("setLoadingFinished");
}

void GorvanPlatform::setGameLaunchFinished() {
    kJava.run("setGameLaunchFinished");
}

void GorvanPlatform::requestDeviceId() {
    kJava.run("requestDeviceId");
}

void GorvanPlatform::setMultipleTouchEnabled(bool enabled) {
    kJava.run("setMultipleTouchEnabled", enabled);
}

void GorvanPlatform::setReturnUserGroup(int group) {
    kJava.run("setReturnUserGroup", group);
}

void GorvanPlatform::setLogMode(bool on) {
    kJava.run("setLogMode", on);
}

void GorvanPlatform::showGDPRPrivacySettings() {
    kJava.run("showPrivacySettings");
}

void GorvanPlatform::restartApplication(int mode) {
    kJava.run("restartApplication", mode);
}

void GorvanPlatform::convertOldKVData() {
    engine::Settings::getInstance();
    kJava.run("convertOldKVData");
}

void GorvanPlatform::setIntForKey(const std::string& key, int value) {
    kJava.run("setIntForKey", key, value);
}

int GorvanPlatform::getIntForKey(const std::string& key, int fallback) {
    return kJava.ask<int>("getIntForKey", key, fallback);
}

void GorvanPlatform::setStringForKey(const std::string& key, const std::string& value) {
    kJava.run("setStringForKey", key, value);
}

std::string GorvanPlatform::getStringForKey(const std::string& key) {
    return kJava.ask<std::string>("getStringForKey", key);
}

void GorvanPlatform::setBoolForKey(const std::string& key, bool value) {
    kJava.run("setBoolForKey", key, value);
}

bool GorvanPlatform::getBoolForKey(const std::string& key) {
    return kJava.ask<bool>("getBoolForKey", key);
}

void GorvanPlatform::setLongForKey(const std::string& key, std::int64_t value) {
    kJava.run("setLongForKey", key, static_cast<int>(value));
}

std::int64_t GorvanPlatform::getLongForKey(const std::string& key) {
    return kJava.ask<std::int64_t>("getLongForKey", key);
}

int GorvanPlatform::getLongForKey(const std::string& key, int fallback) {
    return kJava.ask<int>("getLongForKey", key, fallback);
}

std::string GorvanPlatform::getUserDefaultFilePath() {
    return kJava.ask<std::string>("getUserDefaultFilePath");
}

bool GorvanPlatform::prepareReloadUserDefault() {
    return kJava.ask<bool>("prepareReloadUserDefault");
}

void GorvanPlatform::wroteToUserDefaultFileSuccess() {
    kJava.run("wroteToUserDefaultFileSuccess");
}

void GorvanPlatform::wroteToUserDefaultFileFailed() {
    kJava.run("wroteToUserDefaultFileFailed");
}

std::string GorvanPlatform::getGoogleRemoteConfigString(const std::string& key) {
    return kJava.ask<std::string>("getGoogleRemoteConfigString", key);
}

bool GorvanPlatform::getGoogleRemoteConfigBool(const std::string& key) {
    return kJava.ask<bool>("getGoogleRemoteConfigBool", key);
}

std::int64_t GorvanPlatform::getGoogleRemoteConfigLong(const std::string& key) {
    return kJava.ask<std::int64_t>("getGoogleRemoteConfigLong", key);
}

double GorvanPlatform::getGoogleRemoteConfigDouble(const std::string& key) {
    return kJava.ask<double>("getGoogleRemoteConfigDouble", key);
}

void GorvanPlatform::remoteConfigFetchAndActivate() {
    kJava.run("remoteConfigFetchAndActivate");
}

void GorvanPlatform::SetGoogleAnalyticsUserID(const std::string& userId) {
    kJava.run("SetGoogleAnalyticsUserID", userId);
}

void GorvanPlatform::SendGoogleAnalyticsEventLog(const std::string& name, const std::string& parameters) {
    kJava.run("SendGoogleAnalyticsEventLog", name, parameters);
}

void GorvanPlatform::sendFirebaseOnAdShowEvent(const std::string& platform, const std::string& format,
                                               const std::string& unit, float value) {
    kJava.run("sendOnAdShowEvent", platform, format, unit, value);
}

void GorvanPlatform::sendFacebookIAAEvent(float value) {
    kJava.run("sendFacebookIAAEvent", value);
}

void GorvanPlatform::UserAdWorthEventAllIn1(int kind, float value) {
    kJava.run("EventUserAdWorthEventAllIn1", kind, value);
}

void GorvanPlatform::UserLogCustomerEvent(const std::string& name, float value,
                                          const engine::Json::Object& parameters) {
    kJava.run("logFacebookCustomEvent", name, value, engine::Json(parameters).dump(engine::Json::Layout::Spaced));
}

void GorvanPlatform::UserLogCustomerEvent(const std::string& name, const engine::Json::Object& parameters) {
    kJava.run("EventUserLogCustomerEvent", name, engine::Json(parameters).dump(engine::Json::Layout::Spaced));
}

void GorvanPlatform::UserAdWorthLogCustomerEvent(const std::string& name, const std::string& text) {
    kJava.run("EventUserAdWorthLogCustomerEvent", name, text);
}

void GorvanPlatform::UserAdWorthGet0005() {
    kJava.run("EventUserAdWorthGet0005");
}

void GorvanPlatform::UserAdWorthChanged(float value) {
    kJava.run("EventUserAdWorthChanged", value);
}

void GorvanPlatform::UserDay0Mins20() {
    kJava.run("EventUserDay0Mins20");
}

void GorvanPlatform::UserDay0Mins40() {
    kJava.run("EventUserDay0Mins40");
}

void GorvanPlatform::UserDay0Mins60() {
    kJava.run("EventUserDay0Mins60");
}

void GorvanPlatform::UserDay1Mins120() {
    kJava.run("EventUserDay1Mins120");
}

void GorvanPlatform::UserEvery10Mins() {
    kJava.run("EventUserEvery10Mins");
}

void GorvanPlatform::UserDay1Login() {
    kJava.run("EventUserDay1Login");
}

void GorvanPlatform::UserAdWorthTest11111() {
    kJava.run("sendEventUserAdWorthTest11111");
}

void GorvanPlatform::UserAdWorthTest22222() {
    kJava.run("sendEventUserAdWorthTest22222");
}

void GorvanPlatform::UserAdWorthTest33333() {
    kJava.run("sendEventUserAdWorthTest33333");
}

void GorvanPlatform::UserAdWorthTest44444() {
    kJava.run("sendEventUserAdWorthTest44444");
}

void GorvanPlatform::UserAdWorthTest55555() {
    kJava.run("sendEventUserAdWorthTest55555");
}

void GorvanPlatform::initTiktokSDK(const std::string& appId, const std::string& ttAppId) {
    kJava.run("initTiktokSDK", appId, ttAppId);
}

void GorvanPlatform::sendTiktokEvent(const std::string& name, float value) {
    kJava.run("sendTiktokEvent", name, value);
}

void GorvanPlatform::sendAdjustPriceEvent(const std::string& eventToken, float value) {
    kJava.run("sendAdjustAWEEvent", eventToken, value);
}

void GorvanPlatform::sendAdjustAdRevenue(float ecpm, const std::string& network, const std::string& unit,
                                         const std::string& placement) {
    kJava.run("sendAdjustAdRevenue", ecpm / kShowsPerEcpm, network, unit, placement);
}

void GorvanPlatform::logIAPEventFacebook(double value, const std::string& currency) {
    kJava.run("logIAPEventFacebook", value, currency);
}

void GorvanPlatform::logIAPEventFirebase(double value) {
    kJava.run("logIAPEventFirebase", value);
}

void GorvanPlatform::showSavedGameUI() {
    kJava.run("showSavedGameUI");
}
