/*
 * Turns the game's events into changes of the current day's figures. Most events go through today,
 * which works out the day's index from the first login, switches the record to that day and gives
 * null before setup or outside the record's days; the event is then left out of the day's figures.
 * Time is measured in two ways: _gameTimeMark tracks play time across pauses, and _levelTimer
 * measures the level in progress. setup has to run first, since it loads the record that the other
 * methods change.
 */
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"

#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthLogSender.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LocalEventLogDB.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/DayNumbers.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/DeviceIdUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTDataUser.h"
#include "gorvan_sdk/GorVanClass/Store/FirstMoment.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include <algorithm>
#include <utility>

using gorvan::increase;
using gorvan::millisecondOfRun;
using gorvan::secondOfRun;
using Analytics = kivAnalytics::KivGoogleAnalytics;

namespace gtuser2 {
namespace {

constexpr int kLongestBreakInUse = 120;

const gorvan::Setting<int> kLastLevel{"user_data_gt_last_startLevel_201", -1};
const gorvan::Setting<int> kLastLevelEnd{"user_data_gt_last_startLevel_finishState_201"};

int& countOf(LevelEnd end, GTDataDay::Figures& day) {
    switch (end) {
    case LevelEnd::Won: return day.wins;
    case LevelEnd::Failed: return day.fails;
    case LevelEnd::Replayed: return day.replays;
    default: return day.quits;
    }
}

} // namespace

GTUser::GTUser() : _record(std::make_unique<GTDataUser>()) {}

// Defined here because unique_ptr needs the complete GTDataUser to delete it, and the header only
// declares that type.
GTUser::~GTUser() = default;

void GTUser::setup(int userGroup) {
    _record->init();
    _record->userGroup = userGroup;
    _isSetUp = true;
    if (std::ranges::count(_blacklist, DeviceIdUtils::getDeviceId()) > 0) {
        _isBlacklisted = true;
        GorvanFile::getInstance()->setGTStatisticsUser(false);
    }
    _acknowledgedSecond.reset();
    _lastActiveSecond.reset();
    _levelTimer = {};
    // With _lastActiveSecond just cleared, this counts a new use if the record has room for today.
    // It needs _isSetUp, as no day is found without it.
    _checkOnResumeTimeCount();
    _checkIsUpdatedOldUserSubmitCount();
    _initTodaySendCount();
    _testSendCustomIntForGameCount();
}

void GTUser::settleFirstLogin() {
    if (gorvan::isFirstMoment(_record->firstLoginTime))
        _record->firstLoginTime = getTime();
}

bool GTUser::_loadCurrentDayIndex() {
    if (!_isSetUp)
        return false;
    settleFirstLogin();
    // Local dates count, not spans of 24 hours: after a first login at 23:50, ten minutes later is
    // already day 1.
    _todayIndex = todayTo19000101() - localDayTo19000101(_record->firstLoginTime);
    if (_todayIndex < 0 || _todayIndex >= GTDataUser::kDays)
        return false;
    // Not reached outside the record's days, so the record's todayIndex stays where it was while
    // _todayIndex moves on. A day new to the record starts with a send count of 0.
    if (_record->turnTo(_todayIndex)) {
        _todaySendCount = 0;
        _saveTodaySendCount();
    }
    return true;
}

GTDataDay* GTUser::today() {
    return _loadCurrentDayIndex() ? &_record->days.at(_todayIndex) : nullptr;
}

const GTDataDay* GTUser::pastDay(int day) {
    _loadCurrentDayIndex();
    return day <= _record->todayIndex && _record->days.contains(day) ? &_record->days.at(day) : nullptr;
}

// Before `setup` the record is blank, and must not take the place of the stored one.
void GTUser::_saveToFile() {
    if (_isSetUp)
        _record->save();
}

void GTUser::onPause() {
    _lastActiveSecond = secondOfRun();
    _levelTimer.pausedAt = millisecondOfRun();
    if (GTDataDay* day = today())
        day->loginGame();
    _sendDataToServer();
}

void GTUser::onResume() {
    _checkOnResumeTimeCount();
    _sendDataToServer();
}

void GTUser::_checkOnResumeTimeCount() {
    // A break of exactly 120 seconds still belongs to the same use; 121 seconds start a new one.
    if (!_lastActiveSecond || secondOfRun() - *_lastActiveSecond > kLongestBreakInUse)
        _addGameCount();
    // Moving the mark to now keeps the break out of the play time.
    _lastActiveSecond = _gameTimeMark = secondOfRun();
    // Taking the moment out means that a second resume without a pause adds nothing.
    if (const auto pausedAt = std::exchange(_levelTimer.pausedAt, std::nullopt))
        _levelTimer.pausedMilliseconds += millisecondOfRun() - *pausedAt;
}

void GTUser::_addGameCount() {
    GTDataDay* day = today();
    if (!day)
        return;
    GTDataDay::Figures& figures = day->loginGame();
    increase(figures.uses, 1);
    increase(_record->totalUseCount, 1);
    // Adds one entry per use, with the level that was last started before it and how that ended,
    // None if it was still open.
    figures.interruptedLevels.push_back({kLastLevel.get(), LevelEnd{kLastLevelEnd.get()}});
    _saveToFile();
    db::LocalEventLogDB::getInstance()->recordEventLog(db::LOG_EVENT_TYPE::GTLogin);
}

void GTUser::_checkUserTimeAndCount() {
    // The mark moves on even if the span is then dropped, so no second is booked twice. From mark
    // 100 to second 160, 60 seconds go to the day and to the total.
    const int seconds = secondOfRun() - std::exchange(_gameTimeMark, secondOfRun());
    if (seconds <= 0 || seconds >= gorvan::kSecondsPerDay)
        return;
    if (GTDataDay* day = today()) {
        increase(day->loginGame().gameSeconds, seconds);
        increase(_record->totalSeconds, seconds);
    }
}

void GTUser::addStartLevel(int level) {
    ad::AdWorthLogSender::getInstance()->onLevelStart(level);
    Analytics::getInstance()->onLevelStart(level);
    // Set before the day is checked, so a level's length reaches the analytics even when the
    // record has no place for the day. The pause time of an earlier level is cleared too.
    _levelTimer = {.startedAt = millisecondOfRun()};
    GTDataDay* day = today();
    if (!day)
        return;
    GTDataDay::Figures& figures = day->loginGame();
    increase(figures.starts, 1);
    figures.levels.push_back({level});
    _sendDataToServer();
    kLastLevel.set(level);
    kLastLevelEnd.set(static_cast<int>(LevelEnd::None));
}

void GTUser::addWinLevel(int level, int moves, const Properties& properties) {
    endLevel(level, LevelEnd::Won, moves, properties);
}

void GTUser::addFailLevel(int level, const Properties& properties) {
    endLevel(level, LevelEnd::Failed, 0, properties);
}

void GTUser::addReplayLevel(int level, const Properties& properties) {
    endLevel(level, LevelEnd::Replayed, 0, properties);
}

void GTUser::addQuitLevel(int level, const Properties& properties) {
    endLevel(level, LevelEnd::Quit, 0, properties);
}

int GTUser::_getLevelSeconds() {
    // Emptying the timer makes a second end without a new start give 0. A level started at 10000,
    // paused for 5000 and ended at 75900 milliseconds lasts 60 seconds.
    const LevelTimer timer = std::exchange(_levelTimer, {});
    if (!timer.startedAt)
        return 0;
    return static_cast<int>((millisecondOfRun() - *timer.startedAt - timer.pausedMilliseconds) / 1000);
}

void GTUser::endLevel(int level, LevelEnd end, int moves, const Properties& properties) {
    const int seconds = _getLevelSeconds();
    // The cast hands over the bare number, so LevelEnd and the analytics type have to agree in
    // their values.
    Analytics::getInstance()->onLevelEnd(level, static_cast<Analytics::ANA_LEVEL_END_TYPE>(end), seconds, moves,
                                         properties);
    GTDataDay* day = today();
    if (!day)
        return;
    GTDataDay::Figures& figures = day->loginGame();
    increase(countOf(end, figures), 1);
    // Only the level started last gets its end and time noted; the count above rises for any
    // level.
    if (level == kLastLevel.get()) {
        // The list is empty when, for example, a level started before midnight is the first to end
        // on the new day: the end counts for the new day, and the old day's entry keeps None.
        if (!figures.levels.empty()) {
            figures.levels.back().end = end;
            figures.levels.back().seconds = seconds;
        }
        kLastLevelEnd.set(static_cast<int>(end));
    }
    _sendDataToServer();
}

void GTUser::setMaxLv(int level) {
    _record->maxLevel = level;
    _saveToFile();
}

void GTUser::countPlacement(void (GTDataDay::*count)(const std::string&), const std::string& placement) {
    if (GTDataDay* day = today()) {
        (day->*count)(placement);
        _saveToFile();
    }
}

void GTUser::shouldDisplayPlacement(const std::string& placement) {
    GorvanFile::getInstance()->aASSN();
    GTDataDay* day = today();
    if (!day)
        return;
    day->shouldDisplayPlacement(placement);
    if (GorvanPlatform::isNetworkAvailable()) {
        day->netShouldDisplayPlacement(placement);
        Analytics::getInstance()->onInternetOKShouldShowAd(placement);
    }
    _saveToFile();
}

void GTUser::cancelDisplayPlacement(const std::string& placement) {
    if (GorvanPlatform::isNetworkAvailable())
        countPlacement(&GTDataDay::cancelDisplayPlacement, placement);
}

void GTUser::hasDisplayPlacement(const std::string& placement, bool houseAd, const std::string&) {
    GTDataDay* day = today();
    if (!day)
        return;
    day->hasDisplayPlacement(placement);
    if (houseAd)
        day->gorvanDisplayPlacement(placement);
    increase(_record->totalAdShow, 1);
    _saveToFile();
}

void GTUser::clickPlacement(const std::string& placement) {
    countPlacement(&GTDataDay::clickPlacement, placement);
}

void GTUser::gorvanDisplayPlacement(const std::string& placement) {
    countPlacement(&GTDataDay::gorvanDisplayPlacement, placement);
}

std::pair<int, int> GTUser::getInterShouldShowCount(const std::vector<std::string>& placements) {
    std::pair<int, int> sums;
    if (!_loadCurrentDayIndex())
        return sums;
    // Days later than today can be in the record after the device's clock was set back; the test
    // of the index leaves them out.
    for (const auto& [index, day] : _record->days) {
        const auto& counted = day.figures().placements;
        for (const std::string& name : placements)
            if (const auto entry = counted.find(name); entry != counted.end() && index <= _todayIndex) {
                increase(sums.first, entry->second.shouldDisplay);
                increase(sums.second, entry->second.shouldDisplayOnline);
            }
    }
    return sums;
}

int GTUser::getUserGroup() const {
    return _record->userGroup;
}

int GTUser::getTodayIndex() {
    return _loadCurrentDayIndex() ? _todayIndex : -1;
}

int GTUser::getTodayGameTime() {
    const GTDataDay* day = today();
    return day ? day->figures().gameSeconds : 0;
}

int GTUser::getTotalGameTime() {
    return _loadCurrentDayIndex() ? _record->totalSeconds : 0;
}

int GTUser::getSomeDayGameTime(int day) {
    const GTDataDay* found = pastDay(day);
    return found ? found->figures().gameSeconds : 0;
}

int GTUser::getSomeDayUseCount(int day) {
    const GTDataDay* found = pastDay(day);
    return found ? found->figures().uses : 0;
}

bool GTUser::isOneDayUserLoginAndPlay(int day) {
    const GTDataDay* found = pastDay(day);
    if (!found || !found->hasLogin())
        return false;
    const GTDataDay::Figures& figures = found->figures();
    // One level that is started and won gives 2 already. The sum is 64-bit, since five large
    // counts could overflow an int.
    return std::int64_t{figures.starts} + figures.wins + figures.fails + figures.replays + figures.quits >= 2;
}

int GTUser::getUserTotalUseCount() const {
    return _record->totalUseCount;
}

int GTUser::getUserTotalUseDays() const {
    // The number of entries could be too high: asking for today's index is enough to add a day
    // without a login.
    return static_cast<int>(
        std::ranges::count_if(_record->days, [](const auto& day) { return day.second.hasLogin(); }));
}

float GTUser::getUserTotalPaySum() const {
    return _record->totalPay;
}

int GTUser::getUserTotalPayCount() const {
    return _record->totalPayCount;
}

int GTUser::getUserTotalCostGems() const {
    return _record->totalCostGem;
}

int GTUser::getUserTotalGotGems() const {
    // Added as double, so that two large ints cannot overflow before truncated gets the sum.
    return gorvan::truncated(static_cast<double>(_record->gemCount) + _record->totalCostGem);
}

} // namespace gtuser2
