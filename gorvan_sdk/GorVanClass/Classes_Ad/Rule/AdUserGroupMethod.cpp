/*
 * Reads lists of user groups and chooses one by the player's ad statistics. The plain methods go
 * by price alone; the DayHour ones also look at the day and at the number of shows, through the
 * shared firstThatFits(). The statistics are queried at each choice, so the result can change
 * between calls. Chosen groups are returned as pointers into _groups, which must therefore stay
 * unchanged while they are in use.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdUserGroupMethod.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConfigCheck.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"

#include <algorithm>
#include <limits>

using engine::Json;

namespace ad {
namespace {

// A group without a numeric day fits any day. Limits that are not numbers are left out, so ["x",
// 2, 5] reads as 2 to 5.
UserGroupConfig readGroup(const ConfigCheck& check, const Json& config, const char* ecpmLabel) {
    check.require(config.isObject(), "group is not object");
    UserGroupConfig group{
        .ecpm = check.number(config, "ecpm", ecpmLabel).asDouble(),
        .name = check.text(config, "group", "group name"),
        .adIds = readAdIds(check.list(config, "value", "group value")),
        .day = config["day"].isNumber() ? config["day"].asInt() : UserGroupConfig::kAny,
    };
    for (const Json& limit : config["count"].asArray())
        if (limit.isNumber())
            group.count.push_back(limit.asInt());
    return group;
}

// Both ends are included: [2, 5] takes 2 and 5 but not 6. With kAny as the upper end there is no
// limit above, and with fewer than two values any count fits.
bool isWithin(const std::vector<int>& range, int count) {
    return range.size() < 2 || (count >= range[0] && (range[1] == UserGroupConfig::kAny || count <= range[1]));
}

GorvanAdStatistics& shows() {
    return *GorvanAdStatistics::getInstance();
}

double worthOfFirstInterstitials() {
    return shows().getMaxPriceOfBeginAdShow(AdShowType::Interstitial, 3);
}

} // namespace

AdUserGroupMethod::AdUserGroupMethod(const Json& config, const char* owner, const char* ecpmLabel) {
    const ConfigCheck check(owner);
    check.require(config.isObject(), "not object");
    _formats = check.formats(check.list(config, "adShowType"), "adShowType");
    for (const Json& group : check.list(config, "groups"))
        _groups.push_back(readGroup(check, group, ecpmLabel));
}

// determineUserGroup() relies on this descending order; groups of equal ecpm keep the order of the
// file.
AdSetUserGroupMethod::AdSetUserGroupMethod(const Json& config) : AdUserGroupMethod(config, "AdSetUserGroupMethod") {
    std::ranges::stable_sort(_groups, std::greater(), &UserGroupConfig::ecpm);
}

const UserGroupConfig* AdSetUserGroupMethod::choose(AdShowType) const {
    return determineUserGroup(worthOfFirstInterstitials());
}

// Takes the highest threshold that the price reaches. With groups at 50, 20 and 5, a price of 30
// gives the one at 20. A price of 2 reaches none and falls back to the last, so null comes only
// from an empty list.
const UserGroupConfig* AdSetUserGroupMethod::determineUserGroup(double price) const {
    for (const UserGroupConfig& group : _groups)
        if (group.ecpm <= price)
            return &group;
    return _groups.empty() ? nullptr : &_groups.back();
}

// The first group of the list or none at all; the ecpm values of the groups play no part.
const UserGroupConfig* AdDynamicSetUserGroupMethod::choose(AdShowType) const {
    return !_groups.empty() && shouldUseDynamicGroup() ? &_groups.front() : nullptr;
}

// Exactly 300 is not enough.
bool AdDynamicSetUserGroupMethod::shouldUseDynamicGroup() {
    constexpr float kExceptionalEcpm = 300;
    return shows().getHistoryMaxPriceOfAdShow(AdShowType::Interstitial) > kExceptionalEcpm;
}

// The fallback of 1 is for a name that no group bears; firstThatFits() passes the name of an
// existing group.
int AdUserGroupDayHourMethod::getMaxDayInGroup(const std::string& name) const {
    std::optional<int> last;
    for (const UserGroupConfig& group : _groups)
        if (group.name == name)
            last = std::max(last.value_or(group.day), group.day);
    return last.value_or(1);
}

// The first fit in list order wins. A name's latest day also covers the days after it: with
// entries for days 1, 2 and 3 under one name, day 5 uses that of day 3, while the entry for day 2
// fits day 2 alone.
const UserGroupConfig* AdUserGroupDayHourMethod::firstThatFits(double price, int days, int count) const {
    for (const UserGroupConfig& group : _groups) {
        const bool isItsDay = group.day == UserGroupConfig::kAny || days == group.day ||
                              (days > group.day && group.day == getMaxDayInGroup(group.name));
        if (group.ecpm <= price && isItsDay && isWithin(group.count, count))
            return &group;
    }
    return nullptr;
}

const UserGroupConfig* AdSetUserGroupDayHourMethod::choose(AdShowType format) const {
    return determineUserGroupByDayAndCount(worthOfFirstInterstitials(), shows().queryAdShowDays(),
                                           shows().queryAdShowCountInDay(format));
}

const UserGroupConfig* AdDynamicSetUserGroupDayHourMethod::choose(AdShowType format) const {
    return determineUserGroupByDayAndCount(shows().queryAdShowDays(), shows().queryAdShowCountInDay(format));
}

// An infinite price lets any finite ecpm pass, which leaves the day and the count to decide.
const UserGroupConfig* AdDynamicSetUserGroupDayHourMethod::determineUserGroupByDayAndCount(int days, int count) const {
    return firstThatFits(std::numeric_limits<double>::infinity(), days, count);
}

} // namespace ad
