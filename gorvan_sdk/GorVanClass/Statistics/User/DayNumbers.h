#pragma once

#include <cstdint>

// The Gregorian calendar in days since 1 January 1900.
int daysInYear(int year);
/// 30 for a month that does not exist.
int daysInMonth(int year, int month);
/// Of the month's first day. Years before 1900 count as nothing.
int daysTo19000101(int year, int month);
/// Of the device's date at that second.
int localDayTo19000101(std::int64_t second);
int todayTo19000101();
