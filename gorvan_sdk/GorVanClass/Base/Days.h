#pragma once

#include "engine/base/Clock.h"

#include <compare>
#include <cstdint>

/// The SDK counts days in three ways. They are three types, so that no count of one kind meets one of another.
namespace gorvan {

inline constexpr int kSecondsPerDay = 86400;
inline constexpr int kMinutesPerDay = 1440;

/// How long ago a stored moment was. One that lies ahead was stored while the device's clock was: it counts as the
/// longest time ago, so that nothing waits for that date to come again.
inline std::int64_t timeSince(std::int64_t moment, std::int64_t now) {
    return moment > now ? now : now - moment;
}
inline std::int64_t secondsSince(std::int64_t second) {
    return timeSince(second, engine::Clock::now());
}
inline std::int64_t millisecondsSince(std::int64_t millisecond) {
    return timeSince(millisecond, engine::Clock::wallMilliseconds());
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
