#pragma once

#include <map>

namespace ad::event {

/// How an event counts a user's days: UTC days since the first launch, from 0; periods of 24 hours since the first
/// launch, from 1; or UTC days since the installation, from 0.
enum class TimeType { UTC = 0, LOCAL = 1, UTC_INSTALL = 2 };

int getUserDays(TimeType type);
int todayPlayMinutes(TimeType type);
int totalLogInDays(TimeType type);
/// Whether on one of these UTC days the user played at least its ratio of so many seconds.
bool reachesAnyRatio(const std::map<int, float>& ratiosByDay, int seconds);

} // namespace ad::event
