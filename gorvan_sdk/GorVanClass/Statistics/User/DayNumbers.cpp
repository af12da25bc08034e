/*
 * Counts days from 1 January 1900, which is day 0, by adding up whole years and then whole months.
 * The functions for local days shift a LocalDay number by the days up to 1970.
 */
#include "gorvan_sdk/GorVanClass/Statistics/User/DayNumbers.h"

#include "gorvan_sdk/GorVanClass/Base/Days.h"

#include <chrono>

int daysInYear(int year) {
    return std::chrono::year(year).is_leap() ? 366 : 365;
}

int daysInMonth(int year, int month) {
    if (month < 1 || month > 12)
        return 30;
    return static_cast<int>(static_cast<unsigned>((std::chrono::year(year) / month / std::chrono::last).day()));
}

int daysTo19000101(int year, int month) {
    int days = 0;
    for (int past = 1900; past < year; ++past)
        days += daysInYear(past);
    for (int past = 1; past < month; ++past)
        days += daysInMonth(year, past);
    return days;
}

int localDayTo19000101(std::int64_t second) {
    // Worked out once, on the first call: 70 years of 365 days and 17 leap days give 25567.
    static const int kDaysTo1970 = daysTo19000101(1970, 1);
    return kDaysTo1970 + gorvan::LocalDay::at(second).number;
}

int todayTo19000101() {
    return localDayTo19000101(engine::Clock::now());
}
