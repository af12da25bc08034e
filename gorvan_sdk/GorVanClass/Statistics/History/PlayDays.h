#pragma once

#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include <span>
#include <vector>

namespace gorvan {

/// One number for each day since the first launch, stored as a JSON array. It only grows.
class DaySeries {
public:
    /// Twenty years on. Every day up to the latest is stored, so one start with the clock far ahead would fill the
    /// settings for good.
    static constexpr int kLastDay = 7305;

    explicit DaySeries(const std::string& key);

    void save() const;
    /// Adds the days up to this one when they are missing.
    int& reach(int day);
    bool contains(int day) const { return day >= 0 && day < std::ssize(_values); }
    std::span<const int> all() const { return _values; }
    std::span<const int> before(int day) const { return all().first(contains(day) ? day : _values.size()); }
    /// The latest earlier day whose number is above 0; the day itself when there is none.
    int lastUsedBefore(int day) const;
    int sum() const;

private:
    Setting<std::string> _text;
    std::vector<int> _values;
};

/// The seconds played on each day, in one way of numbering the days. Today's are also kept under a key of their own,
/// beside their day, which is cheap to write and outlives a kill.
class PlayDays {
public:
    PlayDays(const std::string& seriesKey, const std::string& runningKey, int today);

    /// Credits what a killed run has left under the running key to its day. An earlier version kept no day: then it is
    /// today, if the app last ran today, or else the last earlier day with play.
    void recoverUnsaved(int lastPlayedDay);
    void addSeconds(int seconds);
    /// Whether a new day has begun. A clock that is set back stays on the day that was reached.
    bool advanceTo(int day);
    void save() const;

    int today() const { return _today; }
    int secondsToday() const { return _seconds.all()[_today]; }
    const DaySeries& seconds() const { return _seconds; }

private:
    DaySeries _seconds;
    Setting<int> _running;
    Setting<int> _runningDay;
    int _today;
};

} // namespace gorvan
