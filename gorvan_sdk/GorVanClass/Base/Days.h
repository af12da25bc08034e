#pragma once

#include "engine/base/Clock.h"

#include <algorithm>
#include <cmath>
#include <compare>
#include <cstdint>

/// The SDK counts days in three ways. They are three types, so that no count of one kind meets one of another.
namespace gorvan {

inline constexpr int kSecondsPerDay = 86400;
inline constexpr int kMinutesPerDay = 1440;

/// Whether what was last done at a stored moment is to be done again after this gap. A moment that lies ahead was
/// stored while the device's clock was ahead: it is due, so that nothing waits for that date to come again.
inline bool isDueAgain(std::int64_t lastDone, std::int64_t gap, std::int64_t now = engine::Clock::now()) {
    return lastDone > now || now - lastDone >= gap;
}
/// How long something has lasted that may have begun in an earlier run; nothing when the clock was set back meanwhile.
inline std::int64_t secondsSince(std::int64_t second) {
    return std::max<std::int64_t>(0, engine::Clock::now() - second);
}

// What begins and ends within one run is the difference of two of these, whatever the player does to the device's
// clock.
inline std::int64_t millisecondOfRun() {
    return std::llround(engine::Clock::monotonicSeconds() * 1000);
}
inline int secondOfRun() {
    return static_cast<int>(millisecondOfRun() / 1000);
}

/// What the kinds share: a number, an order, and the distance of two days of one kind.
template <class Kind>
struct Day {
    int number = 0;

    auto operator<=>(const Day&) const = default;
    friend int operator-(Kind later, Kind earlier) { return later.number - earlier.number; }
    friend Kind operator+(Kind day, int days) { return {{day.number + days}}; }
};

/// Turns at midnight UTC; 1 January 1970 is 0.
struct UtcDay : Day<UtcDay> {
    static UtcDay at(std::int64_t second) { return {{static_cast<int>(second / kSecondsPerDay)}}; }
    static UtcDay today() { return at(engine::Clock::now()); }
    std::int64_t firstSecond() const { return std::int64_t{number} * kSecondsPerDay; }
};

/// A date of the device's calendar, which may have 23 or 25 hours; 1 January 1970 is 0.
struct LocalDay : Day<LocalDay> {
    static LocalDay at(std::int64_t second);
    static LocalDay today() { return at(engine::Clock::now()); }
    std::int64_t firstSecond() const;
};

/// A period of 24 hours that turns at the minute of the first launch; the first one is 1.
struct LaunchDay : Day<LaunchDay> {
    static LaunchDay at(std::int64_t second, int firstLaunchMinute) {
        return {{static_cast<int>((second / 60 - firstLaunchMinute) / kMinutesPerDay + 1)}};
    }
};

} // namespace gorvan
