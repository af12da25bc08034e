/*
 * Reads and writes the SDK's persisted values, nearly all through the platform's key-value store.
 * Single counters and states live in KeptInt members, which load once, answer from memory and
 * write through on a change. Values of one level, day or app version have keys built from that
 * number and, but for the play counts, are not kept in memory here. The moment of the first launch
 * is settled again before it is read, since a wrong clock may have noted it. House ad texts pass
 * through encrypt on their way in and decrypt on their way out.
 */
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

#include "engine/base/Random.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/FirstMoment.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <algorithm>

using namespace engine;
using namespace gorvan;

namespace {

// These texts are the keys under which installed apps already hold their values. After a change to
// one, the old value is no longer found and the app acts as if it had not been stored.
const PlatformValue<std::string> kRandomUuid{"RandomUUID"};
const Setting<int> kCrashes{"QZCrashTimes"};
const PlatformValue<std::string> kAdPackages{"GorvanAdPackageSet"};
const Family<PlatformValue<std::string>, std::string> kAdList{"%sGorvanAdDataArrayString"};
const PlatformValue<int> kAdVersion{"GorvanServerConfigAdVersion"};
const PlatformValue<bool> kAdVip{"isAdVipUserSend"};
const PlatformValue<int> kBehaviorDeviceInfo{"UserBehaviorIsDeviceInfoSendFinished"};

// One for each level, day or version.
const Family<PlatformValue<int>, int> kPlays{"PlayNumForLevel:%d"};
// The number becomes part of the key, so the failures of level 7 lie under "7levelFailNum".
const Family<PlatformValue<int>, int> kFails{"%dlevelFailNum"};
const Family<PlatformValue<int>, int> kQuits{"%dlevelQuitNum"};
const Family<PlatformValue<int>, int> kAdClicks{"%dLevelAdClick"};
const Family<PlatformValue<int>, int> kAdClicksSent{"%dIsLevelAdClickSend"};
const Family<PlatformValue<bool>, int> kRecordSent{"%dSendScreenRecordFinished"};
const Family<PlatformValue<int>, int, int, int> kLevelState{"%d%d%d"};
const Family<PlatformValue<int>, int> kDayShows{"AdDayShowNum%d"};
const Family<PlatformValue<std::string>, int> kServerConfig{"GorvanServerConfig%d"};

// Readers compare with 0 alone, so another number would do as well, as long as it is not 0.
constexpr int kLevelStateRecorded = 99;

/// The servers know a player by it alone, so each letter comes from the machine: a generator of the program's has too
/// few states for all installs.
std::string drawUuid() {
    constexpr int kLength = 50;
    constexpr std::string_view kAlphabet = "abcdefghijklmnopqrstuvwxyz0123456789";
    std::string id(kLength, ' ');
    // A remainder below 26 gives a letter, one from 26 to 35 a digit: a seed of 100 leaves 28 and
    // gives '2'.
    std::ranges::generate(id, [&] { return kAlphabet[Random::freshSeed() % kAlphabet.size()]; });
    return id;
}

} // namespace

// A loaded -1 looks the same as kNotLoaded, so such a value is asked of the store again at the
// next call. The answer is the same; it merely costs another read.
int GorvanFile::KeptInt::get() {
    if (value == kNotLoaded)
        value = getPlatformIntForKey(key, absent);
    return value;
}

// Memory and store change together, so a later get needs no read and the next run finds the same
// value.
void GorvanFile::KeptInt::set(int newValue) {
    value = newValue;
    setPlatformIntForKey(key, value);
}

// Loads before it adds, so that a count goes on from the stored one: with 7 stored and nothing
// loaded yet, add(1) writes 8.
void GorvanFile::KeptInt::add(int amount) {
    set(sumOf(get(), amount));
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

// The first call in a run loads the mark and, where it is 0, writes 1 past the member. Memory
// keeps the 0, so later calls in this run still answer true; the next run loads the 1 and answers
// false. Calling set here instead would turn the answer false at once.
bool GorvanFile::isFirstLaunchGame() {
    // Only the store learns of this launch, so that the answer holds until the next one.
    if (_launchedBefore.value == kNotLoaded && _launchedBefore.get() == 0)
        setPlatformIntForKey(_launchedBefore.key, 1);
    return _launchedBefore.get() == 0;
}

// The second decides, so it is written last: a kill in between leaves both to the next run.
void GorvanFile::settleFirstLaunch() {
    // A noted 1'000'000'000 lies before 2016, so with the clock at 1'750'000'000 both values are
    // written anew. After that the noted second is no longer ahead of the clock, and further calls
    // return here.
    if (!isFirstMoment(_firstLaunchSec.get()))
        return;
    saveCurTimeToFirstLaunchMin();
    saveCurTimeToFirstLaunchSec();
}

int GorvanFile::getFirstLaunchSec() {
    settleFirstLaunch();
    return _firstLaunchSec.get();
}

void GorvanFile::saveCurTimeToFirstLaunchSec() {
    setFirstLaunchSec(truncated(static_cast<double>(GorvanTool::getClientTimestamp())));
}

int GorvanFile::getFirstLaunchMin() {
    settleFirstLaunch();
    // The minute can be missing although the second is settled, as after setFirstLaunchSec alone.
    // It is then derived, and cut down to the full minute: 1'735'689'659 gives 28'928'160.
    if (_firstLaunchMin.get() == 0)
        setFirstLaunchMin(_firstLaunchSec.get() / 60);
    return _firstLaunchMin.get();
}

void GorvanFile::saveCurTimeToFirstLaunchMin() {
    // The division comes before the narrowing to int, so it is the much smaller number of minutes
    // that has to fit.
    setFirstLaunchMin(static_cast<int>(GorvanTool::getClientTimestamp() / 60));
}

int GorvanFile::getFirstVersionCode() {
    // 0 stands for "not noted". The version is that of the first read, which is a later one than
    // the installed version if the app was updated before anyone asked.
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
        _randomUuid = kRandomUuid.get();
    // Reached with an empty text only if neither memory nor store has an id. The new one is stored
    // before it is handed out, so that the next run answers with the same.
    if (_randomUuid.empty()) {
        _randomUuid = drawUuid();
        kRandomUuid.set(_randomUuid);
    }
    return _randomUuid;
}

std::string GorvanFile::getDeviceId() {
    // An empty id is not remembered as an answer: until one is there, each call asks the store
    // again.
    if (_deviceId.empty())
        _deviceId = getPlatformStringForKey(kDeviceIdKey);
    return _deviceId;
}

void GorvanFile::setDeviceId(const std::string& id) {
    _deviceId = id;
    setPlatformStringForKey(kDeviceIdKey, id);
}

void GorvanFile::addCrashRecord() {
    kCrashes.add(1);
}

int GorvanFile::getCrashTimes() const {
    return kCrashes.get();
}

void GorvanFile::setMaxLevel(int level) {
    if (_maxLevel.get() < level)
        _maxLevel.set(level);
}

void GorvanFile::addPlayNumForLevel(int level) {
    // The getter brings in the stored count first. With 4 stored and nothing in memory, it loads
    // 4, and 5 goes into both.
    _playCounts[level] = getPlayNumForLevel(level) + 1;
    kPlays(level).set(_playCounts[level]);
}

int GorvanFile::getPlayNumForLevel(int level) {
    int& count = _playCounts[level];
    // 0 means either "not loaded" or "not played yet", so a level without plays is looked up at
    // each call.
    if (count == 0)
        count = kPlays(level).get();
    return count;
}

void GorvanFile::addLevelFailNum(int level) {
    kFails(level).add(1);
}

int GorvanFile::getLevelFailNum(int level) const {
    return kFails(level).get();
}

void GorvanFile::addLevelQuitNum(int level) {
    kQuits(level).add(1);
}

int GorvanFile::getLevelQuitNum(int level) const {
    return kQuits(level).get();
}

void GorvanFile::setLevelAdClick(int level, int count) {
    kAdClicks(level).set(count);
}

int GorvanFile::getLevelAdClick(int level) const {
    return kAdClicks(level).get();
}

void GorvanFile::setAdShowForDay(int day, int count) {
    kDayShows(day).set(count);
}

int GorvanFile::getAdShowForDay(int day) const {
    return kDayShows(day).get();
}

void GorvanFile::setAdPackageSet(const std::string& json) {
    // Whatever is written under this key must go through encrypt, because the getter decrypts
    // without a check.
    kAdPackages.set(GorvanTool::getInstance()->encrypt(json));
}

std::string GorvanFile::getAdPackageSet() const {
    return GorvanTool::getInstance()->decrypt(kAdPackages.get());
}

void GorvanFile::addAdPackage(const std::string& name) {
    // The list is stored as one text, so adding a name means to decrypt, parse, extend and write
    // the whole of it. A name that is already in it causes no write.
    Json::Array names = Json::parse(getAdPackageSet()).asArray();
    if (std::ranges::count(names, name, &Json::asString) > 0)
        return;
    names.emplace_back(name);
    setAdPackageSet(Json(names).dump(Json::Layout::Spaced));
}

void GorvanFile::setAdDataArrayString(const std::string& placement, const std::string& text) {
    kAdList(placement).set(GorvanTool::getInstance()->encrypt(text));
}

std::string GorvanFile::getAdDataArrayString(const std::string& placement) const {
    return GorvanTool::getInstance()->decrypt(kAdList(placement).get());
}

void GorvanFile::setServerConfig(const std::string& text) {
    // After an app update the key is another one, so the configuration fetched by the old version
    // is not found and a new one has to be set.
    kServerConfig(GorvanPlatform::getAppVersion()).set(text);
}

std::string GorvanFile::getServerConfig() const {
    return kServerConfig(GorvanPlatform::getAppVersion()).get();
}

void GorvanFile::setServerConfigAdVersion(int version) {
    kAdVersion.set(version);
}

int GorvanFile::getServerConfigAdVersion() const {
    return kAdVersion.get();
}

void GorvanFile::setAdVipUserSend() {
    kAdVip.set(true);
}

bool GorvanFile::getAdVipUserSend() {
    // Once true, the member spares further reads. The setter writes to the store alone, and the
    // next call here picks that up.
    _adVipUserSent = _adVipUserSent || kAdVip.get();
    return _adVipUserSent;
}

void GorvanFile::setFirstLevelState(int levelType, int level, int state) {
    kLevelState(levelType, level, state).set(kLevelStateRecorded);
}

bool GorvanFile::getFirstLevelState(int levelType, int level, int state) const {
    return kLevelState(levelType, level, state).get() == 0;
}

void GorvanFile::setLevelAdClickSendFinished(int level) {
    kAdClicksSent(level).set(1);
}

int GorvanFile::getLevelAdClickSend(int level) const {
    return kAdClicksSent(level).get();
}

void GorvanFile::setSendScreenRecordFinished(int level) {
    kRecordSent(level).set(true);
}

bool GorvanFile::isSendScreenRecordFinished(int level) const {
    return kRecordSent(level).get();
}

void GorvanFile::setDeviceInfoSendFinish(bool sent) {
    // Memory has to follow the store here, since the getter would go on answering true from memory
    // after a call with false.
    _behaviorDeviceInfoSent = sent;
    kBehaviorDeviceInfo.set(sent);
}

bool GorvanFile::isDeviceInfoSendFinished() {
    // The flag is stored as a number, 1 for sent; while it is not 1, each call reads the store.
    _behaviorDeviceInfoSent = _behaviorDeviceInfoSent || kBehaviorDeviceInfo.get() == 1;
    return _behaviorDeviceInfoSent;
}
