/*
 * Keeps the seconds played and the sessions begun on each day, and answers questions about them
 * from those series. `tick` adds time to the launch-day and UTC series and then moves both to the
 * current day; pausing, the start or end of a level and the constructor save them. Sessions are
 * counted by comparing the clock with `kLastGameTime`, which `tick` and a pause refresh, so a
 * resume must read it before either of them does.
 */
#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Store/FirstMoment.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <algorithm>
#include <optional>

using namespace gorvan;

namespace {

constexpr int kTickSeconds = 5;
constexpr int kLongestBreakInSession = 3600;
constexpr int kActiveDaySeconds = 600;

const Setting<int> kLastLoginSecond{"GDTM_LastLoginSec"};
const Setting<int> kLastGameTime{"GDTM_LastGameTime"};
const Setting<int> kSessionStart{"GDTM_CurrentSessionStartTime"};

// Keeps a day usable as an index: a clock set before the first launch gives day 0, one far ahead
// gives `kLastDay`.
int withinSeries(int day) {
    return std::clamp(day, 0, DaySeries::kLastDay);
}

// One is taken off the number so that the day of the first launch has index 0.
int launchDayAt(int second) {
    return withinSeries(LaunchDay::at(second, GorvanFile::getInstance()->getFirstLaunchMin()).number - 1);
}

int utcDayAt(int second) {
    return withinSeries(GorvanTool::getIntervalDayForFirstLaunchUTC(second));
}

int localDayNow() {
    return withinSeries(GorvanTool::getIntervalDayForFirstLaunchByRealDate());
}

// The limit has 64 bits so that callers can pass minutes times 60, or a day's seconds plus one,
// without overflow.
int countAtLeast(std::span<const int> days, std::int64_t seconds) {
    return static_cast<int>(std::ranges::count_if(days, [=](int played) { return played >= seconds; }));
}

/// Nothing when an end lies outside the history.
std::optional<std::span<const int>> between(const PlayDays& days, int first, int last) {
    const auto all = days.seconds().all();
    if (first < 0 || last >= std::ssize(all))
        return std::nullopt;
    // Reversed ends give an empty range, not a missing one, so callers answer 0 instead of -1. In
    // a history of 10 days, 2 to 4 gives three days, 4 to 2 gives none, and a last day of 10 gives
    // nothing.
    return last < first ? std::span<const int>() : all.subspan(first, last - first + 1);
}

// Packs two numbers into one: 600 seconds on day 3 become 600 * 2^32 + 3 = 2576980377603. The
// index must not be negative, or its sign bits would overwrite the seconds.
std::int64_t dayAndTimeBeforeToday(const PlayDays& days) {
    const int day = days.seconds().lastUsedBefore(days.today());
    return std::int64_t{days.seconds().all()[day]} << 32 | day;
}

} // namespace

// The order matters. `_lastLoginSecond` is read before the body stores the present time, so it
// still tells of the previous run. Recovery and the session check both need the `kLastGameTime`
// which that run left, and so come before the first tick.
GameTimeDataMonitor::GameTimeDataMonitor()
    : _launchDays(kPlayByLaunchDayKey, "GameDataTimeMonitorTodayPlayTime", launchDayAt(getTime())),
      _utcDays("GameLoginAndPlayTimeVector_UTC", "GameDataTimeMonitorTodayPlayTime_UTC", utcDayAt(getTime())),
      _sessions("GameLoginAndSessionNum"), _sessionsByDate("GameLoginAndSessionNumRealDate"),
      _lastLoginSecond(kLastLoginSecond.get()) {
    _launchDays.recoverUnsaved(launchDayAt(kLastGameTime.get()));
    _utcDays.recoverUnsaved(utcDayAt(kLastGameTime.get()));
    onApplicationResume();
    onLeverStartOrEnd();
    kLastLoginSecond.set(getTime()); // The run may end without a pause.
    engine::Scheduler::getInstance()->schedule(
        this, "GameDataTimeMonitor_ScheduleCountUserLoginAndPlayTime", [this](float) { tick(); },
        engine::Timing::every(kTickSeconds));
}

// The seconds go in before the day may turn, so an interval across midnight belongs to the old
// day. `kLastGameTime` is also set first: at a turn of the day the player does not seem to have
// been away, and a session is counted only because the new day has none.
void GameTimeDataMonitor::tick() {
    _launchDays.addSeconds(kTickSeconds);
    _utcDays.addSeconds(kTickSeconds);
    kLastGameTime.set(getTime());
    _updateSystemDay();
    readSessionStart();
}

void GameTimeDataMonitor::_updateSystemDay() {
    if (_launchDays.advanceTo(launchDayAt(getTime())))
        _updateSessionLevelCount();
    // Only the stored second changes here; `_lastLoginSecond` keeps the value from before this run
    // for `getLastLoginDay`.
    if (_utcDays.advanceTo(utcDayAt(getTime())))
        kLastLoginSecond.set(getTime());
}

void GameTimeDataMonitor::onLeverStartOrEnd() {
    _launchDays.save();
    _utcDays.save();
    _sessions.save();
    _sessionsByDate.save();
}

void GameTimeDataMonitor::onApplicationPause() {
    onLeverStartOrEnd();
    kLastLoginSecond.set(getTime());
    // Makes the absence count from the pause and not from the last tick.
    kLastGameTime.set(getTime());
}

void GameTimeDataMonitor::onApplicationResume() {
    _updateSessionLevelCount();
    _updateSessionLevelCountByRealDate();
}

// Adds to the caller's day in place. An absence of 3600 seconds continues the session and 3601
// begins another, but a day without sessions gets one even after 20 seconds. At the first launch
// nothing is stored, so the absence is reported as 0 although a session is counted.
bool GameTimeDataMonitor::countSession(int& sessionsToday) {
    const int lastPlayed = kLastGameTime.get();
    const std::int64_t away = secondsSince(lastPlayed);
    _secondsAway = lastPlayed > 0 ? static_cast<int>(away) : 0;
    if (away <= kLongestBreakInSession && sessionsToday != 0)
        return false;
    increase(sessionsToday, 1);
    return true;
}

void GameTimeDataMonitor::_updateSessionLevelCount() {
    // If the clock is set back, the later of the two days keeps the count where
    // `getTodaySessionCount` reads it. A resume may count on a day that `tick` has not reached
    // yet; when that day arrives its count is no longer 0, so the session is not counted twice.
    if (countSession(_sessions.reach(std::max(launchDayAt(getTime()), _launchDays.today()))))
        kSessionStart.set(getTime());
    readSessionStart();
}

// A session that lies ahead began while the clock was ahead, and begins now.
void GameTimeDataMonitor::readSessionStart() {
    if (kSessionStart.get() > getTime())
        kSessionStart.set(getTime());
    _sessionStart = kSessionStart.get();
}

void GameTimeDataMonitor::_updateSessionLevelCountByRealDate() {
    countSession(_sessionsByDate.reach(localDayNow()));
}

int GameTimeDataMonitor::getTodaySessionCountByRealDate() {
    // Without this check a date before the first launch would be clamped to day 0 and return that
    // day's sessions.
    if (GorvanTool::getIntervalDayForFirstLaunchByRealDate() < 0)
        return 0;
    const int today = localDayNow();
    // `tick` does not follow local dates, so a date that turned during play gets its first session
    // here, on demand.
    if (!_sessionsByDate.contains(today))
        _updateSessionLevelCountByRealDate();
    return _sessionsByDate.reach(today);
}

// With two sessions today the previous one was today as well. Otherwise, with today 9 and the last
// earlier session on day 6, the answer is 3.
int GameTimeDataMonitor::getIntervalDayForLastSession() const {
    const int today = _launchDays.today();
    return getTodaySessionCount() > 1 ? 0 : today - _sessions.lastUsedBefore(today);
}

std::string GameTimeDataMonitor::getCurrentSessionId() const {
    return engine::format("%d_%d", _launchDays.today(), getTodaySessionCount());
}

// The two ways of counting can differ: a first launch at 23:00 UTC and a last login at 01:00 the
// next morning are 1 UTC day apart, but 0 full periods of 24 hours.
int GameTimeDataMonitor::getLastLoginDay(bool utc) const {
    const int firstLaunch = GorvanFile::getInstance()->getFirstLaunchSec();
    return utc ? UtcDay::at(_lastLoginSecond) - UtcDay::at(firstLaunch)
               : static_cast<int>((std::int64_t{_lastLoginSecond} - firstLaunch) / kSecondsPerDay);
}

int GameTimeDataMonitor::getPlayTimeInDaySec(int day, bool utc) const {
    const DaySeries& seconds = days(utc).seconds();
    return seconds.contains(day) ? seconds.all()[day] : -1;
}

int GameTimeDataMonitor::getTotalLoginDays(bool utc) const {
    // Today counts even before its first second is recorded, so it is left out of the search and
    // added as 1.
    return 1 + countAtLeast(days(utc).seconds().before(days(utc).today()), 1);
}

int GameTimeDataMonitor::getActiveLoginDays(bool utc) const {
    return countAtLeast(days(utc).seconds().all(), kActiveDaySeconds);
}

int GameTimeDataMonitor::getDaysOverMinutes(int minutes, bool utc) const {
    // The limit itself does not qualify: for 10 minutes a day needs 601 seconds, whereas
    // `getActiveLoginDays` accepts 600.
    return countAtLeast(days(utc).seconds().all(), std::int64_t{minutes} * 60 + 1);
}

double GameTimeDataMonitor::getRankPercentForLastDay(bool utc) const {
    constexpr double kWeakest = 100;
    const auto earlier = days(utc).seconds().before(days(utc).today());
    if (earlier.empty() || earlier.back() < kActiveDaySeconds)
        return kWeakest;
    // Earlier days of 1200, 700, 300 and 900 seconds: one beats yesterday's 900, and two others
    // were active, so the result is 1 / 2 * 100 = 50. Ties do not count as better. If yesterday is
    // the only active day the result is 0, which also avoids dividing by zero.
    const int better = countAtLeast(earlier, std::int64_t{earlier.back()} + 1);
    const int others = countAtLeast(earlier, kActiveDaySeconds) - 1;
    return others == 0 ? 0 : static_cast<double>(better) / others * kWeakest;
}

bool GameTimeDataMonitor::isLoginDay(int day) const {
    const bool isKnown = _launchDays.seconds().contains(day);
    QZASSERT(isKnown, "Day index is wrong");
    // The assertion only logs, so an unknown day must still be turned away here; its -1 would
    // otherwise pass as play.
    return isKnown && getPlayTimeInDaySec(day, false) != 0;
}

bool GameTimeDataMonitor::isLoginDayUTC(int day) const {
    return _utcDays.seconds().contains(day) && getPlayTimeInDaySec(day, true) != 0;
}

int GameTimeDataMonitor::loginDaysBetween(int first, int last, bool utc) const {
    const auto range = between(days(utc), first, last);
    return range ? countAtLeast(*range, 1) : -1;
}

int GameTimeDataMonitor::continuousLoginDayBetween(int first, int last) const {
    return longestRun(first, last, 1);
}

int GameTimeDataMonitor::continuousLoginDayOverTimeBetween(int first, int last, int minutes) const {
    // A day that just reaches the limit counts here, and with 0 minutes every day in the range
    // does.
    return longestRun(first, last, std::int64_t{minutes} * 60);
}

int GameTimeDataMonitor::longestRun(int first, int last, std::int64_t leastSeconds) const {
    const auto range = between(_launchDays, first, last);
    if (!range)
        return -1;
    int run = 0;
    int longest = 0;
    // With a limit of 60, the days 80, 0, 90, 60, 10 give runs of 1, 0, 1, 2, 0, and so the answer
    // 2.
    for (const int played : *range) {
        run = played >= leastSeconds ? run + 1 : 0;
        longest = std::max(longest, run);
    }
    return longest;
}

std::int64_t GameTimeDataMonitor::getTheDayAndTimeBeforeToday() const {
    return dayAndTimeBeforeToday(_launchDays);
}

std::int64_t GameTimeDataMonitor::getTheDayAndTimeBeforeTodayUTC() const {
    return dayAndTimeBeforeToday(_utcDays);
}
