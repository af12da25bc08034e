/*
 * Offers typed getters and setters for what the SDK remembers between runs: the installation, play
 * time, levels, ads, and which reports are sent. Most are one-liners over a KeptInt, which reads
 * its key once and afterwards serves it from memory, while writes reach memory and store together.
 * The static functions go to the store without touching those copies. The object is a singleton,
 * so that there is one set of copies; a second one would go on answering with its own old values.
 */
#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <cstdint>
#include <map>
#include <string>

/// The SDK's small persisted values, kept in the Java side's key-value store. Every write goes there at once.
class GorvanFile : public gorvan::Singleton<GorvanFile> {
public:
    /// The state of a sampling decision that has not been taken.
    static constexpr int kUndecided = -1;
    static constexpr const char* kDeviceIdKey = "UserDeviceId";

    GorvanFile();

    static void setPlatformStringForKey(const std::string& key, const std::string& value);
    static std::string getPlatformStringForKey(const std::string& key);
    // Goes past the kept copies: a KeptInt with this key that is already loaded goes on answering
    // its old value until the next run. isFirstLaunchGame depends on that; other code should use
    // the setter of the value.
    static void setPlatformIntForKey(const std::string& key, int value);
    // The fallback is the answer for a key without a value. KeptInt hands over its `absent` here.
    static int getPlatformIntForKey(const std::string& key, int fallback = 0);

    // The installation. A first-launch value that is not stored yet is settled by its first read.
    /// True for the whole of the first run.
    bool isFirstLaunchGame();
    // One moment, which moves while it is read when a wrong clock has noted it. So nobody may keep a copy.
    int getFirstLaunchSec();
    // Moves the second alone. A minute that is already kept stays as it is, since
    // getFirstLaunchMin derives one only where it finds 0. A second that isFirstMoment rejects,
    // such as 0, is replaced at the next read.
    void setFirstLaunchSec(int second) { _firstLaunchSec.set(second); }
    void saveCurTimeToFirstLaunchSec();
    int getFirstLaunchMin();
    void setFirstLaunchMin(int minute) { _firstLaunchMin.set(minute); }
    void saveCurTimeToFirstLaunchMin();
    int getFirstVersionCode();
    void saveFirstVersionCode();
    std::int64_t getFirstInstallTime() const;
    std::string getRandomUUID();
    std::string getDeviceId();
    void setDeviceId(const std::string& id);
    // Answers -2 as long as nothing has been stored, which keeps that case apart from the states a
    // caller sets.
    int getIs2DayLoginUser() { return _twoDayLogin.get(); }
    void setIs2DayLoginUser(int state) { _twoDayLogin.set(state); }

    // Time and launches.
    void addGameTotalTimeSec(int seconds) { _gameSeconds.add(seconds); }
    int getGameTotalTimeSec() { return _gameSeconds.get(); }
    void addLevelTotalTimeSec(int seconds) { _levelSeconds.add(seconds); }
    int getLevelTotalTimeSec() { return _levelSeconds.get(); }
    void addLoginGameNum() { _launches.add(1); }
    int getLoginGameNum() { return _launches.get(); }
    int getCrashTimes() const;

    // Levels.
    void aLSN() { _levelStarts.add(1); }
    // Answers the count that aLSN raises; the pairs below with the same pattern of names work
    // alike.
    int gLSN() { return _levelStarts.get(); }
    void aLFN() { _levelWins.add(1); }
    int gLFN() { return _levelWins.get(); }
    /// Never lowers the stored level.
    void setMaxLevel(int level);
    int getMaxLevel() { return _maxLevel.get(); }
    void setCurLevel(int level) { _currentLevel.set(level); }
    int getCurLevel() { return _currentLevel.get(); }
    void addPlayNumForLevel(int level);
    int getPlayNumForLevel(int level);
    void addLevelFailNum(int level);
    int getLevelFailNum(int level) const;
    void addLevelQuitNum(int level);
    int getLevelQuitNum(int level) const;
    void setLevelAdClick(int level, int count);
    int getLevelAdClick(int level) const;

    // Ads.
    void aASSN() { _placementQueries.add(1); }
    int gASSN() { return _placementQueries.get(); }
    void setAdShowForDay(int day, int count);
    int getAdShowForDay(int day) const;
    void addTotalAdShowNum() { _adShows.add(1); }
    int getTotalAdShowNum() { return _adShows.get(); }
    void addTotalBannerAdClickNum() { _bannerClicks.add(1); }
    int getTotalBannerAdClickNum() { return _bannerClicks.get(); }
    void addTotalInterstitialAdClickNum() { _clicks.add(1); }
    int getTotalInterstitialAdClickNum() { return _clicks.get(); }
    // Raises the counter of this network and no other. The total is a counter of its own, so a
    // click that should show in both needs both calls.
    void addTotalInterstitialAdClickNum_admob() { _clicksOnNetwork0.add(1); }
    int getTotalInterstitialAdClickNum_admob() { return _clicksOnNetwork0.get(); }
    void addTotalInterstitialAdClickNum_facebook() { _clicksOnNetwork1.add(1); }
    int getTotalInterstitialAdClickNum_facebook() { return _clicksOnNetwork1.get(); }
    // Valid clicks are counted apart from the clicks above, and raising one does not raise the
    // other. Which clicks are valid is for the caller to decide.
    void addTotalInterstitialAdValidClickNum() { _validClicks.add(1); }
    int getTotalInterstitialAdValidClickNum() { return _validClicks.get(); }
    void addTotalInterstitialAdValidClickNum_admob() { _validClicksOnNetwork0.add(1); }
    int getTotalInterstitialAdValidClickNum_admob() { return _validClicksOnNetwork0.get(); }
    void addTotalInterstitialAdValidClickNum_facebook() { _validClicksOnNetwork1.add(1); }
    int getTotalInterstitialAdValidClickNum_facebook() { return _validClicksOnNetwork1.get(); }

    // House ads; these texts are stored scrambled.
    void setAdPackageSet(const std::string& json);
    std::string getAdPackageSet() const;
    void addAdPackage(const std::string& name);
    void setAdDataArrayString(const std::string& placement, const std::string& text);
    std::string getAdDataArrayString(const std::string& placement) const;

    // The server's configuration, kept apart for each app version.
    void setServerConfig(const std::string& text);
    std::string getServerConfig() const;
    void setServerConfigAdVersion(int version);
    int getServerConfigAdVersion() const;

    // Which reports this user sends, and which have been sent.
    void setLevelStatisticsUser(bool sampled) { _levelStatisticsUser.set(sampled); }
    // Three answers are possible: kUndecided until the setter has been called, then 1 for a
    // sampled user and 0 for one left out. Testing it like a bool would take the undecided -1 for
    // a yes.
    int getLevelStatisticsUserState() { return _levelStatisticsUser.get(); }
    void setGTStatisticsUser(bool sampled) { _gtStatisticsUser.set(sampled); }
    int getGTStatisticsUserState() { return _gtStatisticsUser.get(); }
    void setLastSendAdShowDay(int day) { _lastAdShowDay.set(day); }
    // 0 when no day has been stored.
    int getLastSendAdShowDay() { return _lastAdShowDay.get(); }
    void setAdVipUserSend();
    bool getAdVipUserSend();
    void setFirstLevelState(int levelType, int level, int state);
    /// True until the triple has been recorded.
    bool getFirstLevelState(int levelType, int level, int state) const;
    void setLevelAdClickSendFinished(int level);
    int getLevelAdClickSend(int level) const;
    bool isSendScreenRecordFinished(int level) const;
    // The argument is not looked at: the call itself marks the report as sent, whichever value
    // comes with it.
    void setDeviceInfoSendFinish_levelStatistics(bool) { _levelDeviceInfoSent.set(1); }
    bool isDeviceInfoSendFinished_levelStatistics() { return _levelDeviceInfoSent.get() != 0; }
    void setDeviceInfoSendFinish(bool sent);
    bool isDeviceInfoSendFinished();

    // For callers outside this repository.
    static void setPlatformBoolForKey(const std::string& key, bool value);
    static bool getPlatformBoolForKey(const std::string& key);
    // Asks the store at each call, as nothing in this class writes the key or keeps a copy.
    std::string getIpCountryCode() const { return getPlatformStringForKey("returnCountry"); }
    int getIsEUCountryState() { return _euCountryState.get(); }
    void setIsEUCountryState(int state) { _euCountryState.set(state); }
    void addCrashRecord();
    void setGT2StatisticsUser(bool sampled) { _gt2StatisticsUser.set(sampled); }
    int getGT2StatisticsUserState() { return _gt2StatisticsUser.get(); }
    void setSendScreenRecordFinished(int level);

private:
    // The same number as kUndecided. An undecided state thus counts as not loaded and is read anew
    // until it is decided, which does no harm; a counter that starts at 0 and grows does not meet
    // it.
    static constexpr int kNotLoaded = -1;

    /// A stored integer that is read once and then served from memory.
    struct KeptInt {
        // Not owned and not copied, so it has to outlive the object; the string literals below do.
        // The members are filled in this order, with `value` left out so that it starts as not
        // loaded.
        const char* key;
        int absent = 0;
        int value = kNotLoaded;

        int get();
        void set(int newValue);
        void add(int amount);
    };

    // Has to run before either first-launch value is read for a caller. It writes nothing once the
    // noted second is accepted.
    void settleFirstLaunch();

    // Stays 0 in memory for the whole first run, although the store then already holds 1. Calling
    // set on it would end the first run early.
    KeptInt _launchedBefore{"isNewUser_1"};
    KeptInt _firstLaunchSec{"GorvanFirstLaunchSec"};
    KeptInt _firstLaunchMin{"GorvanFirstLaunchMin"};
    KeptInt _firstVersionCode{"StatisticsFirstVersionCode"};
    KeptInt _euCountryState{"IsEUCountryState", kUndecided};
    // As -2 differs from kNotLoaded, even the absent state is read from the store just once.
    KeptInt _twoDayLogin{"Is2DayLoginUser", -2};
    KeptInt _gameSeconds{"GorvanGameTotalTimeSec"};
    KeptInt _levelSeconds{"GorvanLevelTotalTimeSec"};
    KeptInt _launches{"GorvanLoginGameNum"};
    KeptInt _levelStarts{"mLSN"};
    KeptInt _levelWins{"mLFN"};
    KeptInt _maxLevel{"CurMaxLevel"};
    KeptInt _currentLevel{"GorvanCurrentLevel"};
    KeptInt _placementQueries{"mASSN"};
    KeptInt _adShows{"TotalAdShowNum"};
    KeptInt _bannerClicks{"TotalBannerAdClickNum"};
    KeptInt _clicks{"TotalInterstitialAdClickNum"};
    // The final 0 or 1 in the key is the number of the network, and matches the member's name.
    KeptInt _clicksOnNetwork0{"TotalInterstitialAdClickNum0"};
    KeptInt _clicksOnNetwork1{"TotalInterstitialAdClickNum1"};
    KeptInt _validClicks{"TotalInterstitialAdValidClickNum"};
    KeptInt _validClicksOnNetwork0{"TotalInterstitialAdValidClickNum0"};
    KeptInt _validClicksOnNetwork1{"TotalInterstitialAdValidClickNum1"};
    KeptInt _levelStatisticsUser{"isLevelStatisticsUserState", kUndecided};
    KeptInt _gtStatisticsUser{"IsGTStatisticsUserState", kUndecided};
    KeptInt _gt2StatisticsUser{"IsGT2StatisticsUserState", kUndecided};
    KeptInt _lastAdShowDay{"LastAdShowDay"};
    KeptInt _levelDeviceInfoSent{"isSendDeviceInfoFinished"};
    // Turns true when a read finds the stored flag set, and is not set back by this class.
    bool _adVipUserSent = false;
    bool _behaviorDeviceInfoSent = false;
    // Empty means not loaded, for this and for the device id.
    std::string _randomUuid;
    std::string _deviceId;
    // The plays of each level asked for in this run. An entry of 0 is no proof that the level was
    // not played: the store is asked again.
    std::map<int, int> _playCounts;
};
