#include "gorvan_sdk/GorVanClass/Base/Days.h"

using engine::Clock;

namespace gorvan {

LocalDay LocalDay::at(std::int64_t second) {
    return {{UtcDay::at(second + Clock::localTime(second).tm_gmtoff).number}};
}

std::int64_t LocalDay::firstSecond() const {
    constexpr int kFindOutWhetherSummerTime = -1;
    std::tm date = Clock::utcTime(std::int64_t{number} * kSecondsPerDay);
    date.tm_isdst = kFindOutWhetherSummerTime;
    if (const std::time_t midnight = Clock::fromLocalTime(date); midnight != -1)
        return midnight;
    // Where summer time begins at midnight, that day has none, and a phone says so.
    date.tm_hour = 1;
    return Clock::fromLocalTime(date);
}

} // namespace gorvan
