#pragma once

namespace ad::event {

/// Counts the launches of the current period of 24 hours, and its logins: a start or return after twenty minutes away.
class AWEDB_TodayLogin {
public:
    void onInit();
    void onResume();
    void onPause();

    int todayLoginCount = -1;
    int todayLaunchCount = -1;

private:
    /// True when a new day has begun; the counts then start again.
    bool _updateLastDayIndex();
    void _saveData() const;

    int _lastDayIndex = -1;
    int _lastPauseTime = -1;
    bool _firstResume = false;
};

} // namespace ad::event
