#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr const char* kRandomUuidKey = "RandomUUID";
constexpr const char* kCrashesKey = "QZCrashTimes";
constexpr const char* kAdPackagesKey = "GorvanAdPackageSet";
constexpr const char* kAdListKey = "GorvanAdDataArrayString";
constexpr const char* kAdVersionKey = "GorvanServerConfigAdVersion";
constexpr const char* kAdVipKey = "isAdVipUserSend";
constexpr const char* kBehaviorDeviceInfoKey = "UserBehaviorIsDeviceInfoSendFinished";

// Keys with a place for a level, a day or a version.
constexpr const char* kPlaysKey = "PlayNumForLevel:%d";
constexpr const char* kFailsKey = "%dlevelFailNum";
constexpr const char* kQuitsKey = "%dlevelQuitNum";
constexpr const char* kAdClicksKey = "%dLevelAdClick";
constexpr const char* kAdClicksSentKey = "%dIsLevelAdClickSend";
constexpr const char* kRecordSentKey = "%dSendScreenRecordFinished";
constexpr const char* kLevelStateKey = "%d%d%d";
constexpr const char* kDayShowsKey = "AdDayShowNum%d";
constexpr const char* kServerConfigKey = "GorvanServerConfig%d";

constexpr int kUuidLength = 50;
constexpr int kLevelStateRecorded = 99;

} // namespace

int GorvanFile::KeptInt::get() {
    if (value == kNotLoaded)
        value = getPlatformIntForKey(key, absent);
    return value;
}

void GorvanFile::KeptInt::set(int newValue) {
    value = newValue;
    setPlatformIntForKey(key, value);
}

void GorvanFile::KeptInt::add(int amount) {
    set(static_cast<int>(std::int64_t{get()} + amount));
}

// The first A/B buckets are drawn before the application seeds the stream.
GorvanFile::GorvanFile() {
    Random::seedShared(GorvanTool::getClientTimestamp());
}

void GorvanFile::setPlatformStringForKey(const std::string& key, const std::string& value) {
    GorvanPlatform::setStringForKey(key, value);
}

std::string GorvanFile::getPlatformStringForKey(const std::string& key) {
    return GorvanPlatform::getStringForKey(key);
}

void GorvanFile::setPlatformIntForKey(const std::string& key, int value) {
    GorvanPlatform::setIntForKey(key, value);
}

int GorvanFile::getPlatformIntForKey(const std::string& key, int fallback) {
    return GorvanPlatform::getIntForKey(key, fallback);
}

void GorvanFile::setPlatformBoolForKey(const std::string& key, bool value) {
    GorvanPlatform::setBoolForKey(key, value);
}

bool GorvanFile::getPlatformBoolForKey(const std::string& key) {
    return GorvanPlatform::getBoolForKey(key);
}

bool GorvanFile::isFirstLaunchGame() {
    // Only the store learns of this launch, so that the answer holds until the next one.
    if (_launchedBefore.value == kNotLoaded && _launchedBefore.get() == 0)
        setPlatformIntForKey(_launchedBefore.key, 1);
    return _launchedBefore.get() == 0;
}

int GorvanFile::getFirstLaunchSec() {
    if (_firstLaunchSec.get() == 0)
        saveCurTimeToFirstLaunchSec();
    return _firstLaunchSec.get();
}

void GorvanFile::saveCurTimeToFirstLaunchSec() {
    setFirstLaunchSec(static_cast<int>(GorvanTool::getClientTimestamp()));
}

int GorvanFile::getFirstLaunchMin() {
    if (_firstLaunchMin.get() == 0)
        saveCurTimeToFirstLaunchMin();
    return _firstLaunchMin.get();
}

void GorvanFile::saveCurTimeToFirstLaunchMin() {
    setFirstLaunchMin(static_cast<int>(GorvanTool::getClientTimestamp() / 60));
}

int GorvanFile::getFirstVersionCode() {
    if (_firstVersionCode.get() == 0)
        saveFirstVersionCode();
    return _firstVersionCode.get();
}

void GorvanFile::saveFirstVersionCode() {
    _firstVersionCode.set(GorvanPlatform::getAppVersion());
}

std::int64_t GorvanFile::getFirstInstallTime() const {
    return GorvanPlatform::getInstallTime();
}

std::string GorvanFile::getRandomUUID() {
    if (_randomUuid.empty())
        _randomUuid = getPlatformStringForKey(kRandomUuidKey);
    if (_randomUuid.empty()) {
        _randomUuid = GorvanTool::getInstance()->randomString(kUuidLength);
        setPlatformStringForKey(kRandomUuidKey, _randomUuid);
    }
    return _randomUuid;
}

std::string GorvanFile::getDeviceId() {
    if (_deviceId.empty())
        _deviceId = getPlatformStringForKey(kDeviceIdKey);
    return _deviceId;
}

void GorvanFile::setDeviceId(const std::string& id) {
    _deviceId = id;
    setPlatformStringForKey(kDeviceIdKey, id);
}

void GorvanFile::addCrashRecord() {
    Settings::getInstance()->setInt(kCrashesKey, getCrashTimes() + 1);
    Settings::getInstance()->flush();
}

int GorvanFile::getCrashTimes() const {
    return Settings::getInstance()->getInt(kCrashesKey);
}

void GorvanFile::setMaxLevel(int level) {
    if (_maxLevel.get() < level)
        _maxLevel.set(level);
}

void GorvanFile::addPlayNumForLevel(int level) {
    _playCounts[level] = getPlayNumForLevel(level) + 1;
    setPlatformIntForKey(format(kPlaysKey, level), _playCounts[level]);
}

int GorvanFile::getPlayNumForLevel(int level) {
    int& count = _playCounts[level];
    if (count == 0)
        count = getPlatformIntForKey(format(kPlaysKey, level));
    return count;
}

void GorvanFile::addLevelFailNum(int level) {
    setPlatformIntForKey(format(kFailsKey, level), getLevelFailNum(level) + 1);
}

int GorvanFile::getLevelFailNum(int level) const {
    return getPlatformIntForKey(format(kFailsKey, level));
}

void GorvanFile::addLevelQuitNum(int level) {
    setPlatformIntForKey(format(kQuitsKey, level), getLevelQuitNum(level) + 1);
}

int GorvanFile::getLevelQuitNum(int level) const {
    return getPlatformIntForKey(format(kQuitsKey, level));
}

void GorvanFile::setLevelAdClick(int level, int count) {
    setPlatformIntForKey(format(kAdClicksKey, level), count);
}

int GorvanFile::getLevelAdClick(int level) const {
    return getPlatformIntForKey(format(kAdClicksKey, level));
}

void GorvanFile::setAdShowForDay(int day, int count) {
    setPlatformIntForKey(format(kDayShowsKey, day), count);
}

int GorvanFile::getAdShowForDay(int day) const {
    return getPlatformIntForKey(format(kDayShowsKey, day));
}

void GorvanFile::setAdPackageSet(const std::string& json) {
    setPlatformStringForKey(kAdPackagesKey, GorvanTool::getInstance()->encrypt(json));
}

std::string GorvanFile::getAdPackageSet() const {
    return GorvanTool::getInstance()->decrypt(getPlatformStringForKey(kAdPackagesKey));
}

void GorvanFile::addAdPackage(const std::string& name) {
    Json::Array names = Json::parse(getAdPackageSet()).asArray();
    if (std::ranges::count(names, name, &Json::asString) > 0)
        return;
    names.emplace_back(name);
    setAdPackageSet(Json(names).dump(Json::Layout::Spaced));
}

void GorvanFile::setAdDataArrayString(const std::string& placement, const std::string& text) {
    setPlatformStringForKey(placement + kAdListKey, GorvanTool::getInstance()->encrypt(text));
}

std::string GorvanFile::getAdDataArrayString(const std::string& placement) const {
    return GorvanTool::getInstance()->decrypt(getPlatformStringForKey(placement + kAdListKey));
}

void GorvanFile::setServerConfig(const std::string& text) {
    setPlatformStringForKey(format(kServerConfigKey, GorvanPlatform::getAppVersion()), text);
}

std::string GorvanFile::getServerConfig() const {
    return getPlatformStringForKey(format(kServerConfigKey, GorvanPlatform::getAppVersion()));
}

void GorvanFile::setServerConfigAdVersion(int version) {
    setPlatformIntForKey(kAdVersionKey, version);
}

int GorvanFile::getServerConfigAdVersion() const {
    return getPlatformIntForKey(kAdVersionKey);
}

void GorvanFile::setAdVipUserSend() {
    setPlatformBoolForKey(kAdVipKey, true);
}

bool GorvanFile::getAdVipUserSend() {
    _adVipUserSent = _adVipUserSent || getPlatformBoolForKey(kAdVipKey);
    return _adVipUserSent;
}

void GorvanFile::setFirstLevelState(int levelType, int level, int state) {
    setPlatformIntForKey(format(kLevelStateKey, levelType, level, state), kLevelStateRecorded);
}

bool GorvanFile::getFirstLevelState(int levelType, int level, int state) const {
    return getPlatformIntForKey(format(kLevelStateKey, levelType, level, state)) == 0;
}

void GorvanFile::setLevelAdClickSendFinished(int level) {
    setPlatformIntForKey(format(kAdClicksSentKey, level), 1);
}

int GorvanFile::getLevelAdClickSend(int level) const {
    return getPlatformIntForKey(format(kAdClicksSentKey, level));
}

void GorvanFile::setSendScreenRecordFinished(int level) {
    setPlatformBoolForKey(format(kRecordSentKey, level), true);
}

bool GorvanFile::isSendScreenRecordFinished(int level) const {
    return getPlatformBoolForKey(format(kRecordSentKey, level));
}

void GorvanFile::setDeviceInfoSendFinish(bool sent) {
    _behaviorDeviceInfoSent = sent;
    setPlatformIntForKey(kBehaviorDeviceInfoKey, sent);
}

bool GorvanFile::isDeviceInfoSendFinished() {
    _behaviorDeviceInfoSent = _behaviorDeviceInfoSent || getPlatformIntForKey(kBehaviorDeviceInfoKey) == 1;
    return _behaviorDeviceInfoSent;
}
