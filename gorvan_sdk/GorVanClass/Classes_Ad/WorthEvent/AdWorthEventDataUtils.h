#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWEDB_TodayLogin.h"

#include <set>

namespace ad::event {

/// The memory of the worth events, kept across runs. The event file names its own counters by number: under a *worth
/// key* worth gathers until an event sends it, and a *time key* holds a stamp of play time. Worth is a sum of eCPMs;
/// what ends in "USD" speaks of dollars, a thousandth of that.
class AdWorthEventDataUtils : public gorvan::Singleton<AdWorthEventDataUtils> {
public:
    void onPause();
    void onResume() { _todayLogin.onResume(); }
    /// Renews the copies at the end of this list.
    void updateCommonValue();

    // Only the keys that the event file names are counted.
    void initAllTimeKey(const std::set<int>& keys);
    void initAllWorthKey(const std::set<int>& keys);
    /// Forgets the keys and their weighting, but nothing that is stored.
    void clearAllKeysWhenRestart();
    void clearTimeKey() { _timeStamps.clear(); }
    void clearWorthKey() { _unsentWorth.clear(); }

    // Setters ignore a negative key.
    int getLastTimeStampSec(int key);
    void updateTimeStampSec(int key, int seconds);
    float getUnsendWorthUSD(int key) const;
    void updataWorthClear(int key) { setUnsentWorth(key, 0); }
    void updataUnsendWorthUSD(int key, float usd);
    void updataWorthMinusIntervalUSD(int key, float usd);
    /// All the weighted worth that the key has ever counted.
    float getTotalWorth(int key) const;
    void initV3SendedWorthLevel(int key);
    float getV3SendedWorthLevel(int key) const;
    void setV3SendedWorthLevel(int key, float level);

    // Weighting: each impression counts under a key times the coefficients of the weight types attached to it.
    void createWorthRightType(const std::string& name, const engine::Json& config);
    void addWeightKey(int key, const std::string& name, const std::string& modeName);
    /// Worth gathers under the key only while its total lies between these many dollars.
    void addTotalSentRange(int key, float lower, float upper) { _totalSentRanges[key] = {lower, upper}; }

    // Impressions.
    void addUserOldTotalAdWorthNum(float price);
    void countAdshowNumForEvent();
    /// From 0 to 3, decided once, at the nineteenth interstitial.
    int getUserWorthLevel() const;
    /// Of the first seven UTC days.
    float getSumOfTheDailyValue() const { return sumOfFirstWeek(1); }
    /// The same, divided by the days of that week that are left.
    float getSumOfTheDailyValueComponentsUSD() const;
    void addAdShowInfoInMins(AdType adType, float price);
    /// The shows since the last report, as that report's properties; they are forgotten then.
    std::map<std::string, std::string> getAdShowInfoInMins();
    void clearAdShowInfoInMins();

    void interShouldShow();
    void interShow();
    /// Of the moments at which an interstitial was due, the share with one shown (-1 before the first) or with network.
    float getInterShowRate() const;
    float getUserNetworkingRate() const;
    float getMaxAdRequestEcpm(AdShowType format) const;
    /// Only ever raises it.
    void setMaxAdRequestEcpm(AdShowType format, float ecpm);

    /// What it costs to win a user there, in dollars; 0 when that is not known.
    static float getCountryWorth(const std::string& countryCode);
    void updatePurchaseIncreaseValue(float price);
    void updatetLastStartLevelTimeStampSeconds();
    int getTodayLoginCount() const { return _todayLogin.todayLoginCount; }

    // The event file's named tables by day.
    void addSpecificDayMinPlayMinutesConfigs(const std::string& name, std::map<int, int> minutes);
    void addPlayTimeRatioOfDay1Configs(const std::string& name, std::map<int, float> ratios);
    std::map<int, int> getSpecificDayMinPlayMinutesConfig(const std::string& name) const;
    std::map<int, float> getPlayTimeRatioOfDay1Config(const std::string& name) const;
    std::vector<float> worthLevelList;

    std::string googleS2SDeviceToken;
    std::string googleS2SLinkId;
    int firstDay20MinsRecord = 0;
    float pre20InterAvgEcpm = 0;
    int adShowInfoTotal = 0;
    // Copies, as of the events' last tick.
    int gameTotalTimeSec = 0;
    int hoursSinceFirstLaunch = 0;
    int interShowCountExceptGorvan = 0;
    int videoShowCount = 0;
    int bannerShowCount = 0;

    struct worthWeightType;

    // For callers outside this repository.
    /// Whether the last level was started so many hours after the first launch.
    bool checkUserRetuenAfterHours(int hours) const { return _lastStartLevelSec >= std::int64_t{hours} * 3600; }
    int getTodayLaunchCount() const { return _todayLogin.todayLaunchCount; }

private:
    static constexpr float kWorthPerDollar = 1000;

    struct Shows {
        int count = 0;
        float worth = 0;
    };
    struct Range {
        float lower, upper;
    };

    void _init() override;
    void _copyWorthKeyToNewKeyWorkOnlyOnce(int source, int target);
    void readAdShowInfo();
    void _saveAdShowInfoMap() const;
    void setUnsentWorth(int key, float worth);
    void _addUserOldTotalWorth(float price);
    void _updateDailyWorth(float price);
    void _updateInterAvgEcpmUSDPre20();
    float sumOfFirstWeek(int divisor) const;
    float _weightTheWorth(int key, float worth) const;
    float _rangeByTotalSentWorth(int key, float worth, float oldTotal, float newTotal) const;

    AWEDB_TodayLogin _todayLogin;
    int _lastStartLevelSec = 0;
    std::map<AdType, Shows> _adShowInfo;
    std::vector<float> _dailyWorth;
    std::map<int, int> _timeStamps;
    std::map<int, float> _unsentWorth;
    std::map<int, float> _totalSentWorth;
    std::map<int, float> _sentWorthLevels;
    std::map<int, Range> _totalSentRanges;
    std::map<std::string, std::shared_ptr<worthWeightType>> _weightTypes;
    std::map<std::string, std::map<int, int>> _specificDayMinPlayMinutesConfigs;
    std::map<std::string, std::map<int, float>> _playTimeRatioOfDay1Configs;
};

} // namespace ad::event
