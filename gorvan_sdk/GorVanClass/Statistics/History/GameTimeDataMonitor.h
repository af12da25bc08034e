#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/PlayDays.h"

/// How long and how often the player plays. Days count from 0 at the first launch: with `utc` they turn at midnight
/// UTC, otherwise every 24 hours ("launch days").
class GameTimeDataMonitor : public gorvan::Singleton<GameTimeDataMonitor> {
public:
    GameTimeDataMonitor();

    void onApplicationPause();
    void onApplicationResume();
    /// Writes the history to the store.
    void onLeverStartOrEnd();

    /// Today's launch day.
    int getCurrentDayIndex() const { return _launchDays.today(); }
    /// The last day of play before this run.
    int getLastLoginDay(bool utc) const;

    int getTodayPlayTimeSecUTC() const { return _utcDays.secondsToday(); }
    /// -1 for a day outside the history.
    int getPlayTimeInDaySec(int day, bool utc) const;
    /// Today, and the earlier days with play.
    int getTotalLoginDays(bool utc) const;
    /// Days with ten minutes or more.
    int getActiveLoginDays(bool utc) const;
    int getDaysOverMinutes(int minutes, bool utc) const;
    /// Yesterday among the earlier active days: 0 the best, 100 the weakest or not active.
    double getRankPercentForLastDay(bool utc) const;
    bool isLoginDayUTC(int day) const;

    // A session ends with more than an hour away, and with its day: a launch day, or a local date ("real date").
    int getTodaySessionCount() const { return _sessions.all()[_launchDays.today()]; }
    int getTotalSessionCount() const { return _sessions.sum(); }
    int getTodaySessionCountByRealDate();
    /// Launch days since the session before this one; 0 without one.
    int getIntervalDayForLastSession() const;
    int getCurrentSessionStartTime() const { return _sessionStart; }
    /// How long the player had been away when the sessions were last checked; 0 at the first launch.
    int getLastForegroundSeconds() const { return _secondsAway; }

    // For callers outside this repository.
    bool isLoginDay(int day) const;
    int getTotalSessionCountByRealDate() const { return _sessionsByDate.sum(); }
    std::string getCurrentSessionId() const;

    // Both days are included; -1 when one lies outside the history.
    int loginDaysBetween(int first, int last, bool utc) const;
    int continuousLoginDayBetween(int first, int last) const;
    int continuousLoginDayOverTimeBetween(int first, int last, int minutes) const;

    // The last earlier day with play, or else today: its seconds in the high 32 bits, its index in the low ones.
    std::int64_t getTheDayAndTimeBeforeToday() const;
    std::int64_t getTheDayAndTimeBeforeTodayUTC() const;

private:
    const gorvan::PlayDays& days(bool utc) const { return utc ? _utcDays : _launchDays; }
    void tick();
    void _updateSystemDay();
    void _updateSessionLevelCount();
    void _updateSessionLevelCountByRealDate();
    void readSessionStart();
    /// Whether a new session has begun.
    bool countSession(int& sessionsToday);
    int longestRun(int first, int last, std::int64_t leastSeconds) const;

    gorvan::PlayDays _launchDays;
    gorvan::PlayDays _utcDays;
    gorvan::DaySeries _sessions;
    gorvan::DaySeries _sessionsByDate;
    int _lastLoginSecond;
    int _sessionStart = 0;
    int _secondsAway = 0;
};
