// What the user's ads have been worth.

#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWECondition.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

using gorvan::UtcDay;

namespace ad::event {
namespace {

AdWorthEventDataUtils& counters() {
    return *AdWorthEventDataUtils::getInstance();
}

GorvanAdStatistics& history() {
    return *GorvanAdStatistics::getInstance();
}

// Key 7 has the backup key 7000. Multiplying by a double keeps a large key from overflowing an int
// before it is converted.
int backupKeyOf(int key) {
    return gorvan::truncated(key * 1000.0);
}

// insert returns the position of the key whether it is new or already there, so conditions may
// share a key and then share its worth.
int registeredKey(const Items& items) {
    return *kConditionWorthKey.insert(_initInt("key", -1, items)).first;
}

// The worth is read at each asking, so it reflects what other conditions have moved under the same
// key. A negative key or value gives a condition that never holds.
AWECondition unsentWorthOf(int key, const Items& items) {
    const auto unsent = [key] { return counters().getUnsendWorthUSD(key); };
    return key < 0 ? never : comparedUnlessNegative(items, unsent, _initFloat("value", -1, items));
}

AWECondition AWECUserLevel(const Items& items) {
    const auto level = [] { return counters().getUserWorthLevel(); };
    return compared(items, level, _initInt("value", -999, items));
}

AWECondition AWECWorthInterval(const Items& items) {
    return unsentWorthOf(registeredKey(items), items);
}

// The total is divided by 1000 before the comparison: 2500 stands for 2.5 against the cost of the
// user's country. A country without a cost above zero never passes, as otherwise a total of
// nothing would recover a cost of nothing.
AWECondition AWECCostRecovery(const Items&) {
    return [](auto&) {
        const float cost = AdWorthEventDataUtils::getCountryWorth(AdWorthUtils::getInstance()->getUserCountry());
        return cost > 0 && AdWorthDataUtils::getInstance()->getUserTotalAdWorth() / 1000 >= cost;
    };
}

AWECondition AWECWeightWorth(const Items& items) {
    const int key = _initInt("key", -1, items);
    // The key's time type and weights are handed over while the condition is built, ahead of the
    // first asking; the condition itself compares just the unsent worth.
    weightedWorthTimeType[key] = timeTypeOf(items);
    QZASSERT(items.contains("type"), "配置文件版本过时,请升级配置文件");
    for (const auto& [name, mode] : items["type"].asObject())
        counters().addWeightKey(key, name, mode.asString());
    if (items.contains("type"))
        kConditionWorthKey.insert(key);
    return unsentWorthOf(key, items);
}

/// UTC days since the first launch, from the member "s" to the member "e".
struct ShowWindow {
    explicit ShowWindow(const Items& items) : first(_initInt("s", -1, items)), last(_initInt("e", -1, items)) {}

    /// Of interstitials and videos.
    int shows() const {
        const std::int64_t launch = GorvanFile::getInstance()->getFirstLaunchSec();
        // Day 0 starts at the launch itself and later days at midnight UTC, counted from the day
        // of the launch. For a launch at 15:00, "s" 0 and "e" 1 span 15:00 to the midnight that
        // ends day 1.
        const auto startOf = [&](std::int64_t day) {
            return day == 0 ? launch : UtcDay::at(launch).firstSecond() + day * gorvan::kSecondsPerDay;
        };
        // The upper bound is the start of the day after the last one. The sum is widened so that
        // the largest int cannot overflow.
        return history().queryInterVideoShowCount(startOf(first), startOf(std::int64_t{last} + 1));
    }

    int first, last;
};

/// Like "worthInterval", but a user who saw enough of their ads early gets the worth of the backup key on top.
AWECondition AWECSpecialConditions_0(const Items& items) {
    const int key = registeredKey(items);
    const int backupKey = backupKeyOf(key);
    kConditionWorthKey.insert(backupKey);
    // This runs while building and relies on the last login day not having been moved to today
    // yet; once it has, the two are equal and the backup worth stays.
    if (getUserDays(TimeType::UTC) != GameTimeDataMonitor::getInstance()->getLastLoginDay(true))
        counters().updataWorthClear(backupKey);
    QZASSERT(items.contains("c1"), "没有条件C1");
    if (!items.contains("c1") || !hasNeeded(items, "c2"))
        return never;

    const ShowWindow early(items["c1"]), whole(items["c2"]);
    // "c1" gives the operator and the least count for the early shows, "c2" the share of the shows
    // in its own window that they must make up.
    const auto earnsBackup = [=, holds = AWERelationalOperator(items["c1"]), count = _initInt("v", -1, items["c1"]),
                              share = _initFloat("v", -1, items["c2"])] {
        const int today = getUserDays(TimeType::UTC);
        // Outside the window of "c2" the answer is no, without a query of the history.
        if (today < whole.first || today > whole.last)
            return false;
        const int earlyShows = early.shows();
        // 6 early shows out of 8 make a share of 0.75. The division is in floats, so a window
        // without shows does not trap: 0 over 0 is not a number and fails the comparison.
        return holds(earlyShows, count) && static_cast<float>(earlyShows) / static_cast<float>(whole.shows()) >= share;
    };
    return [=, hasWorth = unsentWorthOf(key, items)](const AdWorthEvent& event) {
        // The threshold is tested on the key's own worth, before any backup is added, so the
        // backup cannot help an event to pass.
        if (!hasWorth.getResult(event))
            return false;
        if (earnsBackup()) {
            // With 0.5 under the key and 0.3 under the backup, the key now holds 0.8. The backup
            // is cleared after it has been read, or the next event would add it again.
            counters().updataUnsendWorthUSD(key, counters().getUnsendWorthUSD(key) +
                                                     counters().getUnsendWorthUSD(backupKey));
            counters().updataWorthClear(backupKey);
        }
        return true;
    };
}

/// The backup key holds what has not been sent under the key; an active user's event sends that instead.
AWECondition AWECReplenishWorth(const Items& items) {
    const int key = _initInt("key", -1, items);
    if (!hasNeeded(items, "condition") || !hasNeeded(items, "active"))
        return never;
    // Both groups are built once and need all of their members to hold. They are asked in turn,
    // "condition" first.
    return [key, backupKey = backupKeyOf(key), condition = AWECombinedCondition::create("and", items["condition"]),
            active = AWECombinedCondition::create("and", items["active"])](const AdWorthEvent& event) {
        // A refusal here leaves both worths untouched and the "active" group unasked.
        if (!condition.getResult(event))
            return false;
        const float worth = counters().getUnsendWorthUSD(key);
        const float backup = counters().getUnsendWorthUSD(backupKey);
        // For an active user the backup replaces the key's worth instead of being added to it, and
        // is then cleared. Since asking moves worth, this must not be asked merely to look.
        if (active.getResult(event)) {
            counters().updataUnsendWorthUSD(key, backup);
            counters().updataWorthClear(backupKey);
        } else {
            // Here the event sends the key's own worth, so that amount comes off the backup.
            counters().updataWorthMinusIntervalUSD(backupKey, worth);
        }
        return true;
    };
}

/// Each time that it holds, the key's sent level climbs one step of the file's list. Levels are cents.
AWECondition AWECWorthLevel(const Items& items) {
    const int key = registeredKey(items);
    // The sent level is prepared while building, before the first asking reads it.
    counters().initV3SendedWorthLevel(key);
    return [key, bases = items["base"]](auto&) {
        const std::string country = AdWorthUtils::getInstance()->getUserCountry();
        const std::vector<float>& levels = counters().worthLevelList;
        // The country is looked up at each asking, so the condition may start to hold once it is
        // known. The test for an empty list also guards the call of back() below.
        if (country.empty() || !bases.contains(country) || levels.empty())
            return false;
        const float cents = counters().getUnsendWorthUSD(key) * 100;
        const float sent = counters().getV3SendedWorthLevel(key);
        const auto base = static_cast<float>(bases[country].asInt());
        // Refuses worth that has not passed the sent level, worth below the country's base, and a
        // key that has reached the last level.
        if (cents <= sent || cents < base || sent >= levels.back())
            return false;
        // The search takes the first match, so the list has to ascend. With levels 10, 20, 30 and
        // 50, a base of 20, nothing sent and 35 cents, the level becomes 20, and 30 at the next
        // asking, rather than 30 at once.
        const auto next = std::ranges::find_if(levels, [&](float level) { return level >= base && level > sent; });
        counters().setV3SendedWorthLevel(key, next == levels.end() ? sent : *next);
        return true;
    };
}

// The range is registered while building, and that is its whole effect: the condition itself
// always holds and never blocks the event.
AWECondition AWECWorthTotalRange(const Items& items) {
    counters().addTotalSentRange(_initInt("key", -1, items), _initFloat("lower", -1, items),
                                 _initFloat("upper", -1, items));
    return [](auto&) { return true; };
}

AWECondition AWECInterPre20AvgEcpm(const Items& items) {
    const auto average = [] { return counters().pre20InterAvgEcpm; };
    return compared(items, average, _initFloat("value", 999, items));
}

AWECondition AWECMaxAdRequestEcpm(const Items& items) {
    const auto highest = [] { return counters().getMaxAdRequestEcpm(AdShowType::Interstitial); };
    return compared(items, highest, _initFloat("value", 999, items));
}

AWECondition AWEAvgInterEcpm(const Items& items) {
    const auto average = [count = _initInt("count", 999, items)] {
        return history().getAvgPriceOfAdShowAfterRegister(AdShowType::Interstitial, count);
    };
    return compared(items, average, _initFloat("value", 999, items));
}

AWECondition AWECAvgDailyFirstInterEcpm(const Items& items) {
    const auto average = [days = _initInt("day", -1, items)] {
        return history().getAvgPriceOfAdShowAfterRegisterInDays(AdShowType::Interstitial, 1, days);
    };
    return compared(items, average, _initFloat("value", -1, items));
}

} // namespace

// A function listed here runs once for each condition built, which is when keys are registered;
// what it returns runs at each asking.
const AWESingleCondition::Catalogue AWESingleCondition::ofWorth{
    {"userLevel", AWECUserLevel},
    {"worthInterval", AWECWorthInterval},
    {"costRecovery", AWECCostRecovery},
    {"weightWorth", AWECWeightWorth},
    {"special0", AWECSpecialConditions_0},
    {"replenishWorth", AWECReplenishWorth},
    {"worthLevel", AWECWorthLevel},
    {"eventTotalWorthRange", AWECWorthTotalRange},
    {"interPre20AvgEcpm", AWECInterPre20AvgEcpm},
    {"maxAdRequestEcpm", AWECMaxAdRequestEcpm},
    {"avgInterEcpm", AWEAvgInterEcpm},
    {"avgDailyFirstInterEcpm", AWECAvgDailyFirstInterEcpm},
};

} // namespace ad::event
