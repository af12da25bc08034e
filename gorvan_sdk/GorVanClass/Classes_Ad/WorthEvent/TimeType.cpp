/*
 * Answers questions about a user's days and play time by handing them to the SDK's counters, with
 * the `TimeType` choosing between local and UTC ones.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/TimeType.h"

#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

namespace ad::event {

int getUserDays(TimeType type) {
    switch (type) {
    case TimeType::UTC_INSTALL: return GorvanTool::getIntervalDayForInstall();
    case TimeType::LOCAL: return GorvanTool::getIntervalDayForFirstLaunch();
    default: return GorvanTool::getIntervalDayForFirstLaunchUTC();
    }
}

int todayPlayMinutes(TimeType type) {
    // Only LOCAL has its own counter here; UTC_INSTALL shares the UTC one.
    const int seconds = type == TimeType::LOCAL ? gtuser2::GTUser::getInstance()->getTodayGameTime()
                                                : GameTimeDataMonitor::getInstance()->getTodayPlayTimeSecUTC();
    // Whole minutes, rounded down: 119 seconds count as 1.
    return seconds / 60;
}

int totalLogInDays(TimeType type) {
    return GameTimeDataMonitor::getInstance()->getTotalLoginDays(type != TimeType::LOCAL);
}

bool reachesAnyRatio(const std::map<int, float>& ratiosByDay, int seconds) {
    // With a ratio of 0.5 and 600 seconds, 300 seconds played on that day are enough. An empty map
    // gives false.
    return std::ranges::any_of(ratiosByDay, [seconds](const auto& entry) {
        const int played = GameTimeDataMonitor::getInstance()->getPlayTimeInDaySec(entry.first, true);
        return entry.second * static_cast<float>(seconds) <= static_cast<float>(played);
    });
}

} // namespace ad::event
