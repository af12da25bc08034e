// How long, and on which days, the user has played.

#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWECondition.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEvent.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LocalEventLogDB.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using gorvan::UtcDay;

namespace ad::event {
namespace {

// The second argument of getPlayTimeInDaySec, named so that a call shows which kind of day it asks
// for.
constexpr bool kUtcDays = true;
constexpr bool kPeriods = false;
constexpr std::int64_t kMinute = 60;

GameTimeDataMonitor& playTime() {
    return *GameTimeDataMonitor::getInstance();
}

gtuser2::GTUser& user() {
    return *gtuser2::GTUser::getInstance();
}

std::int64_t totalPlaySeconds() {
    return AdWorthEventDataUtils::getInstance()->gameTotalTimeSec;
}

/// The members "value" times "coef", as seconds.
std::int64_t scaledMinutes(const Items& items, int fallback) {
    // The product is cut to whole minutes before it becomes seconds: a value of 5 with a coef of
    // 0.5 is 2.5, then 2, and so 120 seconds rather than 150. A missing coef counts as 1 and is
    // not reported.
    const float minutes =
        static_cast<float>(_initInt("value", fallback, items)) * _initFloat("coef", 1, items, kOptional);
    return gorvan::truncated(minutes) * kMinute;
}

/// The members "start" and "end"; both days belong to it.
struct DayRange {
    DayRange(const Items& items, int startFallback, const char* complaint = "参数非法! 开始日期不可以大于结束日期.")
        : start(_initInt("start", startFallback, items)), end(_initInt("end", -1, items)) {
        // This reports a reversed range but does not repair it, so isValid and length deal with
        // one as well.
        QZASSERT(start <= end, complaint);
    }

    // When both members are missing the range is -1 to -1, whose length is 1; the test on the
    // start is what refuses it.
    bool isValid() const { return start >= 0 && start <= end; }
    // The sum is done in 64 bits, since a range from 0 to the largest int has one day more than an
    // int can hold. A reversed range has length 0.
    std::int64_t length() const { return std::max<std::int64_t>(std::int64_t{end} - start + 1, 0); }

    /// Days that no history can hold are all alike, however many of them a file names.
    template <class Test>
    std::int64_t count(Test holdsOn) const {
        // The loop visits the days from 0 to this bound, and what is left in `others` are negative
        // days and days beyond it. They share one answer, asked for day -1. From -2 to 3 the
        // length is 6, four days are visited, and the remaining 2 are added together if day -1
        // holds. This keeps a huge range from a file cheap.
        constexpr int kLastDayOfAnyHistory = 36500;
        std::int64_t found = 0;
        std::int64_t others = length();
        for (int day = std::max(start, 0); day <= std::min(end, kLastDayOfAnyHistory); ++day, --others)
            found += holdsOn(day);
        return found + (others > 0 && holdsOn(-1) ? others : 0);
    }

    int start, end;
};

// Seconds are divided as integers, so 119 seconds of play count as 1 minute.
AWECondition AWECFirstDayPlayTime(const Items& items) {
    const auto minutes = [] { return playTime().getPlayTimeInDaySec(0, kPeriods) / 60; };
    return compared(items, minutes, _initInt("value", -999, items));
}

// A record above zero settles the answer without a look at the play time; otherwise day 0 needs
// 1200 seconds.
AWECondition AWECFirstDayPlayTimeOver20(const Items&) {
    return [](auto&) {
        return AdWorthEventDataUtils::getInstance()->firstDay20MinsRecord > 0 ||
               playTime().getPlayTimeInDaySec(0, kPeriods) >= 20 * kMinute;
    };
}

AWECondition AWECAllPlayTime(const Items& items) {
    return compared(items, totalPlaySeconds, scaledMinutes(items, -999));
}

// Measures play time and not clock time: the total seconds played, less the total stamped under
// the key. A negative key or value gives a condition that never holds.
AWECondition AWECTimeInterval(const Items& items) {
    const int minutes = _initInt("value", -1, items);
    const int key = _initInt("key", -1, items);
    // The key is registered while the condition is built, not when it is asked. _dropInitIndexSet
    // empties this set, so it has to run before a rebuild and not after it.
    kConditionTimeKey.insert(key);
    const auto sinceStamp = [key] {
        return totalPlaySeconds() - AdWorthEventDataUtils::getInstance()->getLastTimeStampSec(key);
    };
    return key < 0 ? never : comparedUnlessNegative(items, sinceStamp, minutes * kMinute);
}

AWECondition AWECTimeLimit(const Items& items) {
    const std::string& timeType = items["timeType"].asString();
    // The test for an empty name keeps a missing "timeType" from being reported as a wrong one.
    // Names other than UTC_INSTALL count from the first launch.
    const bool sinceInstall = !timeType.empty() && _initTimeType(timeType) == TimeType::UTC_INSTALL;
    const bool inHours = items["unit"].asString() == "hour";
    QZASSERT(inHours || !items.contains("unit"), "【AWE】无法识别的单位");
    const auto minutes = [sinceInstall] {
        auto* file = GorvanFile::getInstance();
        return (GorvanTool::getCurTimeSec() -
                (sinceInstall ? file->getFirstInstallTime() : file->getFirstLaunchSec())) /
               60;
    };
    // The threshold is brought to minutes, the unit of the measure: 2 with the unit "hour" becomes
    // 120. It is widened first so that the product cannot overflow.
    return compared(items, minutes, std::int64_t{_initInt("value", -1, items)} * (inHours ? 60 : 1));
}

// Every day of the range must pass, so the number of passing days is held against the length. The
// validity test comes first because a reversed range would compare 0 with 0 and hold.
AWECondition AWECLoginAndPlayOnce(const Items& items) {
    return [days = DayRange(items, -1)](auto&) {
        return days.isValid() &&
               days.count([](int day) { return user().isOneDayUserLoginAndPlay(day); }) == days.length();
    };
}

// Whether the range is valid is settled while building; the login days are counted anew at each
// asking.
AWECondition AWECLoginInDateRange(const Items& items) {
    const DayRange days(items, -1);
    const auto played = [days] { return days.count([](int day) { return playTime().isLoginDayUTC(day); }); };
    return days.isValid() ? compared(items, played, _initInt("count", -1, items)) : never;
}

AWECondition AWECTodayInDateRange(const Items& items) {
    return [days = DayRange(items, -1), type = timeTypeOf(items)](auto&) {
        const int today = getUserDays(type);
        return days.isValid() && days.start <= today && today <= days.end;
    };
}

// The divisor is the number of days with a login, not the days elapsed: 7200 seconds over 3 such
// days average 2400. No login day gives 0 instead of a division by zero.
AWECondition AWECAverageDailyPlayTime(const Items& items) {
    const auto average = [] {
        const int days = totalLogInDays(TimeType::UTC);
        return days > 0 ? totalPlaySeconds() / days : 0;
    };
    return comparedUnlessNegative(items, average, scaledMinutes(items, -1));
}

AWECondition AWECTotalLoginDay(const Items& items) {
    const auto days = [] { return totalLogInDays(TimeType::UTC); };
    return comparedUnlessNegative(items, days, _initInt("value", -1, items));
}

AWECondition AWECTodayPlayTime(const Items& items) {
    const auto minutes = [] { return todayPlayMinutes(TimeType::UTC); };
    return compared(items, minutes, _initInt("value", 999, items));
}

// The days are tested for being different, not later, so a clock set back to an earlier day also
// lets the event through.
AWECondition AWECOnlyOnceADay(const Items&) {
    return [](const AdWorthEvent& event) { return UtcDay::at(event.getLastSendTime()) != UtcDay::today(); };
}

/// True when a day's figure passes the comparison on enough days.
AWECondition onEnoughDays(const Items& items, DayRange days, int enough, std::function<int(int day)> figureOf) {
    // The operator of the items judges each day's figure, while the number of passing days is
    // always tested with >=. An empty range counts 0 days and so fails the usual minimum of 1.
    return [=, holds = AWERelationalOperator(items), value = _initInt("value", 999, items)](auto&) {
        return days.count([&](int day) { return holds(figureOf(day), value); }) >= enough;
    };
}

// A missing start becomes 999, which leaves the range empty unless the end reaches that far.
// "isUTC" chooses between two sources of play time, both in seconds and both cut to whole minutes.
AWECondition AWECAnyDayPlayTime(const Items& items) {
    const auto minutes = [isUTC = _initBool("isUTC", true, items, kOptional)](int day) {
        return (isUTC ? playTime().getPlayTimeInDaySec(day, kUtcDays) : user().getSomeDayGameTime(day)) / 60;
    };
    return onEnoughDays(items, {items, 999, "开始日期不可以大于结束日期"}, _initInt("count", 1, items, kOptional),
                        minutes);
}

AWECondition AWECAnyDayGTUseCount(const Items& items) {
    const auto uses = [](int day) { return user().getSomeDayUseCount(day); };
    return onEnoughDays(items, {items, 999}, _initInt("day_count", 1, items), uses);
}

// The days and their minutes are fetched once, while building. Every listed day must reach its
// minutes, so an empty list holds.
AWECondition AWECSpecificDayMinPlayMinutes(const Items& items) {
    if (!hasNeeded(items, "usedConfig"))
        return never;
    const auto least =
        AdWorthEventDataUtils::getInstance()->getSpecificDayMinPlayMinutesConfig(items["usedConfig"].asString());
    return [least](auto&) {
        return std::ranges::all_of(least, [](const auto& day) {
            return playTime().getPlayTimeInDaySec(day.first, kUtcDays) / 60 >= day.second;
        });
    };
}

// The day's play time is handed over in seconds, not in minutes as in the conditions above.
AWECondition AWECDay1PlayTimeRatio(const Items& items) {
    if (!hasNeeded(items, "usedConfig"))
        return never;
    const auto ratios =
        AdWorthEventDataUtils::getInstance()->getPlayTimeRatioOfDay1Config(items["usedConfig"].asString());
    return [ratios](auto&) { return reachesAnyRatio(ratios, playTime().getPlayTimeInDaySec(1, kPeriods)); };
}

// The hours become an offset in seconds while building; the first launch is read, and the offset
// added to it, at each asking.
AWECondition AWECGTLoginCount(const Items& items) {
    const auto logins = [seconds = _initInt("hour", -1, items) * 60 * kMinute] {
        return db::LocalEventLogDB::getInstance()->countGTLogin(GorvanFile::getInstance()->getFirstLaunchSec() +
                                                                seconds);
    };
    return compared(items, logins, _initInt("value", -1, items));
}

// Login days over days elapsed, both by the local calendar: 3 of 4 give 0.75. On day 0 the rate is
// taken as 1, which avoids a division by zero.
AWECondition AWECLoginDayRate(const Items& items) {
    const auto rate = [] {
        const int days = getUserDays(TimeType::LOCAL);
        return days == 0 ? 1 : static_cast<float>(totalLogInDays(TimeType::LOCAL)) / static_cast<float>(days);
    };
    return compared(items, rate, _initFloat("value", -1, items));
}

} // namespace

// The keys are the words that configurations use and need not resemble the functions:
// "playTimeMins" leads to AWECAllPlayTime. Renaming a key breaks the files that name it.
const AWESingleCondition::Catalogue AWESingleCondition::ofTime{
    {"firstDayPlayTime", AWECFirstDayPlayTime},
    {"firstDayPlayTimeOver20", AWECFirstDayPlayTimeOver20},
    {"playTimeMins", AWECAllPlayTime},
    {"timeInterval", AWECTimeInterval},
    {"timeLimit", AWECTimeLimit},
    {"loginAndPlayOnce", AWECLoginAndPlayOnce},
    {"loginInRange", AWECLoginInDateRange},
    {"todayInRange", AWECTodayInDateRange},
    {"averageDailyTime", AWECAverageDailyPlayTime},
    {"totalLoginDay", AWECTotalLoginDay},
    {"todayPlayTime", AWECTodayPlayTime},
    {"onlyOnceADay", AWECOnlyOnceADay},
    {"anyDayPlayTime", AWECAnyDayPlayTime},
    {"specificDayMinPlayMinutes", AWECSpecificDayMinPlayMinutes},
    {"playTimeRatioOfDay1", AWECDay1PlayTimeRatio},
    {"anyDayGTUseCount", AWECAnyDayGTUseCount},
    {"gtLoginCount", AWECGTLoginCount},
    {"loginDayRate", AWECLoginDayRate},
};

} // namespace ad::event
