#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <functional>
#include <memory>
#include <optional>

namespace gtuser2 {

class GTDataDay;
struct GTDataUser;
enum class LevelEnd;

/// Keeps the user's daily record current, saves it after each change and uploads it. Days are local dates, counted from
/// 0 at the first login; before that day and from day 730 on nothing is counted.
class GTUser : public gorvan::Singleton<GTUser> {
public:
    using Properties = engine::Json::Object;
    /// By prop id.
    using PropCounts = std::map<int, int>;

    GTUser();
    ~GTUser();

    void setup(int userGroup);
    void onPause();
    void onResume();

    void addStartLevel(int level);
    void addWinLevel(int level, int moves, const Properties& properties = {});
    void addFailLevel(int level, const Properties& properties = {});
    void addReplayLevel(int level, const Properties& properties = {});
    void addQuitLevel(int level, const Properties& properties = {});
    void setMaxLv(int level);

    void shouldDisplayPlacement(const std::string& placement);
    void hasDisplayPlacement(const std::string& placement, bool houseAd, const std::string& /*adId*/);
    void clickPlacement(const std::string& placement);

    // Custom integers: slots 1 to 75, of which 3 and up are uploaded and 20 to 40 belong to the SDK.
    int getCustomInt(int index) const;
    void QZInternalsetCustomInt(int index, int value);

    int getUserGroup() const;
    // In seconds.
    int getTodayGameTime();
    int getSomeDayGameTime(int day);
    int getSomeDayUseCount(int day);
    /// Whether levels were started or ended twice or more on that day.
    bool isOneDayUserLoginAndPlay(int day);
    int getUserTotalUseCount() const;
    int getUserTotalUseDays() const;
    float getUserTotalPaySum() const;
    int getUserTotalPayCount() const;
    int getUserTotalCostGems() const;
    int getUserTotalGotGems() const;

    // For callers outside this repository.
    /// Before `setup`: a device of this list uploads nothing.
    void addStatisticsBlacklist(const std::string& deviceId) { _blacklist.push_back(deviceId); }
    bool isInStatisticsBlacklist() const { return _isBlacklisted; }

    void cancelDisplayPlacement(const std::string& placement);
    void gorvanDisplayPlacement(const std::string& placement);
    /// How often these placements had an ad to show, on all days: in all, and while the network was there.
    std::pair<int, int> getInterShouldShowCount(const std::vector<std::string>& placements);

    void setCustomInt(int index, int value);
    void setCustomIntAndNoAtOnceSendToServer(int index, int value);
    /// Unlike `setCustomInt` it reaches slots 1 and 2.
    void customInt(int index, int value);
    // The changes of one frame to slots 3 and 4 share one upload.
    void setCustomInt3(int value) { setCustomIntSoon(3, value); }
    void setCustomInt4(int value) { setCustomIntSoon(4, value); }
    void setCustomInt5(int value) { setCustomInt(5, value); }
    void customInt3add(int amount) { addToCustomInt(3, amount); }
    void customInt4add(int amount) { addToCustomInt(4, amount); }
    void customInt5add(int amount) { addToCustomInt(5, amount); }

    // A free dictionary; keys 18 to 41 and from 10000 on are overwritten with the ads' figures.
    int getCustomIntDic(int key, int fallback);
    void updateCustomIntDic(int key, int value, bool persist);
    /// Entries of 0 are left out.
    void updateCustomIntDic(const std::map<int, int>& entries);

    void dbgInfo(const std::string& text);
    void appendDbgInfo(const std::string& text);

    void userCostGem(int gems);
    void userGotGem(int gems);
    void userAlterGem(int gems);

    // Reports that wait in a queue until the gateway has them. What `plti`, `lsl`, `ci1` and `ci2` mean is the game's.
    void purchase(int plti, int pid, float price, int lsl, const PropCounts& props, int ci1, int ci2);
    void updatePropNum(int plti, int pid, int pc, int lsl, const PropCounts& relatedProps, int ci1, int ci2);

    /// Saves the record and offers it for upload.
    void packToServer() { _sendDataToServer(); }
    /// Asks the gateway for any reply; the callback gets it, or "NETWORK_FAIL".
    void neworkIsOk(const std::function<void(const std::string&)>& callback);

    /// -1 outside the days of the record.
    int getTodayIndex();
    /// In seconds.
    int getTotalGameTime();

private:
    /// Measures a level without the time in the background, in milliseconds of this run.
    struct LevelTimer {
        std::optional<std::int64_t> startedAt;
        std::optional<std::int64_t> pausedAt;
        std::int64_t pausedMilliseconds = 0;
    };

    /// Notes the first login again where a wrong clock has noted it.
    void settleFirstLogin();
    /// Moves on to today, and tells whether the record has room for it.
    bool _loadCurrentDayIndex();
    /// Null when there is no room for it.
    GTDataDay* today();
    const GTDataDay* pastDay(int day);
    void _saveToFile();
    void _checkOnResumeTimeCount();
    void _addGameCount();
    void _checkUserTimeAndCount();
    int _getLevelSeconds();
    void endLevel(int level, LevelEnd end, int moves, const Properties& properties);
    void countPlacement(void (GTDataDay::*count)(const std::string&), const std::string& placement);

    bool storeCustomInt(int index, int value);
    void addToCustomInt(int index, int amount);
    void setCustomIntSoon(int index, int value);
    void timerCallback(float);
    void _testSendCustomIntForGameCount();

    static bool _isGTStatisticsUser();
    void _checkIsUpdatedOldUserSubmitCount();
    void _initTodaySendCount();
    void _saveTodaySendCount() const;
    void _sendDataToServer();
    void mirrorTotals() const;
    void upload();
    std::vector<int> _takeSendDayIndex() const;
    void _addSubmitCount(int dayIndex, const std::vector<int>& days);

    std::unique_ptr<GTDataUser> _record;
    bool _isSetUp = false;
    int _todayIndex = 0;
    // Seconds of this run.
    std::optional<int> _lastActiveSecond;
    /// Play before this second is in the record.
    int _gameTimeMark = 0;
    LevelTimer _levelTimer;

    int _todaySendCount = 0;
    std::string _acknowledgedPayload;
    std::optional<int> _acknowledgedSecond; ///< Of this run.

    std::vector<std::string> _blacklist;
    bool _isBlacklisted = false;
};

} // namespace gtuser2
