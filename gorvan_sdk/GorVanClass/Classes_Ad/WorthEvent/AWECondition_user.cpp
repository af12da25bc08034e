// Who the user is, how far they have come, how many ads they have seen, and which events have been sent.

#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWECondition.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEvent.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventUtils.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LevelActionStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using namespace engine;
using namespace gorvan;

namespace ad::event {
namespace {

/// By event and day.
const Family<Setting<int>, int, int> kSentBeforeThatDay{"awe_event_%d_day_%d_first_send_idx"};

AdWorthEventDataUtils& counters() {
    return *AdWorthEventDataUtils::getInstance();
}

LevelActionStatistics& levels() {
    return *LevelActionStatistics::getInstance();
}

// The whole text must be equal, upper and lower case included.
bool isListed(const Json& list, const std::string& text) {
    return std::ranges::count(list.asArray(), text, &Json::asString) > 0;
}

// A format with any other name counts 0 shows and is not reported.
int showsOf(const std::string& format) {
    if (format == "interstitial")
        return counters().interShowCountExceptGorvan;
    return format == "video" ? counters().videoShowCount : format == "banner" ? counters().bannerShowCount : 0;
}

// The shows are summed anew at each asking, over a copy of the list. A format listed twice is
// counted twice: 3 video shows under "video", "video" give 6.
AWECondition showsOfFormats(const Items& items, const Json::Array& formats) {
    const auto shows = [formats] {
        std::int64_t sum = 0;
        for (const Json& format : formats)
            sum += showsOf(format.asString());
        return sum;
    };
    return compared(items, shows, _initInt("value", -999, items));
}

AWECondition AWECShowInterNum(const Items& items) {
    return showsOfFormats(items, {"interstitial"});
}

AWECondition AWECShowVideoAd(const Items& items) {
    return showsOfFormats(items, {"video"});
}

AWECondition AWECAdShowNum(const Items& items) {
    return showsOfFormats(items, items["adTypes"].asArray());
}

// No span of minutes is read or applied here; the total is taken as the counters hold it.
AWECondition AWECShowAdInMins(const Items& items) {
    const auto shows = [] { return counters().adShowInfoTotal; };
    return comparedUnlessNegative(items, shows, _initInt("value", -1, items));
}

AWECondition AWECConnectionRate(const Items& items) {
    const auto rate = [] { return counters().getUserNetworkingRate(); };
    return comparedUnlessNegative(items, rate, _initFloat("value", -1, items));
}

// Unlike the connection rate, a negative threshold is not refused here, so the fallback of -1 is
// compared like any other value.
AWECondition AWECInterShowRate(const Items& items) {
    const auto rate = [] { return counters().getInterShowRate(); };
    return compared(items, rate, _initFloat("value", -1, items));
}

AWECondition AWECUserGroup(const Items& items) {
    return [group = _initInt("value", -1, items)](auto&) { return GorvanSdk::getInstance()->getUserGroup() == group; };
}

// The list is copied while building but the country is looked up at each asking, so a country that
// becomes known later is noticed.
AWECondition AWECCountry(const Items& items) {
    return [codes = items["include"]](auto&) { return isListed(codes, AdWorthUtils::getInstance()->getUserCountry()); };
}

AWECondition AWECAppType(const Items& items) {
    // Called for its report alone: the condition is built whether the member is there or not.
    hasNeeded(items, "types");
    return [types = items["types"]](auto&) { return isListed(types, GorvanAppConfig::getInstance()->getAppType()); };
}

// The pattern is compiled once, while building, and must match the whole channel name. A pattern
// that could not be compiled matches nothing.
AWECondition AWECChannelName(const Items& items) {
    return [matches = WholeMatch(_initString("regex", "", items))](auto&) {
        return matches(adsource::AdSourceUtils::getInstance()->getCurrentChannel());
    };
}

AWECondition AWECSubChannelName(const Items& items) {
    return [matches = WholeMatch(_initString("regex", "", items))](auto&) {
        return matches(adsource::AdSourceUtils::getInstance()->getCurrentSubChannelFrom());
    };
}

AWECondition AWECCustom(const Items& items) {
    // The test for an empty key comes first, so that no setting without a name is read.
    return [flag = Setting<bool>{_initString("key", "", items)}](auto&) { return !flag.key.empty() && flag.get(); };
}

AWECondition AWECCustomIntCondition(const Items& items) {
    const auto number = [pos = _initInt("pos", -1, items)] {
        return gtuser2::GTUser::getInstance()->getCustomInt(pos);
    };
    return compared(items, number, _initInt("value", -1, items));
}

// The level before the highest is compared: a highest level of 11 is held against the threshold as
// 10.
AWECondition AWECMaxLevel(const Items& items) {
    const auto lastWon = [] { return GorvanFile::getInstance()->getMaxLevel() - 1; };
    return compared(items, lastWon, _initInt("value", -999, items));
}

AWECondition AWECTotalLevelPlayTime(const Items& items) {
    const int first = _initInt("startLevel", -1, items);
    const int last = _initInt("endLevel", -1, items);
    QZASSERT(first != -1 && last != -1, "参数非法! 开始等级和结束等级未设置.");
    // The levels are summed from the statistics when asked, so time added by replaying one changes
    // the sum until the answer is settled.
    const auto seconds = [=] { return levels().getTotalLevelPlayTime(first, last); };
    // The answer is settled once the player has left those levels behind.
    return [last, holds = compared(items, seconds, _initInt("value", -999, items)),
            settled = std::optional<bool>()](const AdWorthEvent& event) mutable {
        // A settled answer is returned without asking the statistics again. With an "endLevel" of
        // 10 it settles at the first asking after the highest level has become 11. It is kept in
        // this object and not stored, so a rebuilt condition works it out afresh.
        const bool result = settled ? *settled : holds.getResult(event);
        if (last < GorvanFile::getInstance()->getMaxLevel())
            settled = result;
        return result;
    };
}

// The span runs from time 0 to the moment of asking, so it covers the whole history.
AWECondition AWECTotalOpenLevelNum(const Items& items) {
    const auto plays = [] { return levels().getTotalLevelOpenNum(0, GorvanTool::getCurTimeSec()); };
    return compared(items, plays, _initInt("value", -1, items));
}

AWECondition AWECTotalFinishDistinctNum(const Items& items) {
    const auto won = [] { return levels().getTotalLevelFinishDistinctNum(0, GorvanTool::getCurTimeSec()); };
    return compared(items, won, _initInt("value", -1, items));
}

// The events are asked in the order of the list and the asking stops at the first that passes;
// those after it are left alone.
AWECondition AWECOtherEvent(const Items& items) {
    hasNeeded(items, "value");
    const auto passes = [](const Json& number) {
        return AdWorthEventUtils::getInstance()->getEventResult(number.asInt());
    };
    return [passes, numbers = items["value"]](auto&) { return std::ranges::any_of(numbers.asArray(), passes); };
}

// Three sources in order of precedence: the event numbered "idx", then the counter called "name",
// then the event being asked about. The fallback for "value" is false, so without it the condition
// holds as long as nothing has been sent.
AWECondition AWECHasBeenSent(const Items& items) {
    return [number = _initInt("idx", -1, items, kOptional), count = Setting<int>{items["name"].asString()},
            wanted = _initBool("value", false, items)](const AdWorthEvent& event) {
        if (number != -1)
            return AdWorthEventUtils::getInstance()->getEventHasBeSent(number) == wanted;
        return (count.key.empty() ? event.isEventHasBeenSent() : count.get() > 0) == wanted;
    };
}

AWECondition AWECDaySendLimit(const Items& items) {
    QZASSERT(items.contains("timeType"), "【AWE】配置文件缺少字段");
    // A missing field closes the condition for good, since without limits every day would count as
    // unlimited.
    if (!items.contains("timeType") || !hasNeeded(items, "daySendTimesLimit"))
        return never;
    std::map<int, int> limits;
    for (const auto& [name, limit] : items["daySendTimesLimit"].asObject()) {
        // A name counts by its leading number, so "3" and "3x" mean the same day. That is reported
        // as a duplicate and the later one wins. A name without a number closes the whole
        // condition instead of dropping one limit.
        const auto day = leadingNumber(name);
        QZASSERT(day.has_value(), "【AWE】" + name + " is no day");
        if (!day)
            return never;
        QZASSERT(limits.insert_or_assign(*day, limit.asInt()).second, "【AWE】重复的日期");
    }
    QZASSERT(!limits.empty(), "【AWE】AWECDaySendLimit 限制为空");

    return [limits, type = _initTimeType(items["timeType"].asString())](const AdWorthEvent& event) {
        const int day = getUserDays(type);
        // A day without a limit is open, and no count is stored for it.
        if (!limits.contains(day))
            return true;
        const Setting<int> stored = kSentBeforeThatDay(event.getNumber(), day);
        // The first asking of a day stores the event's total as that day's starting point, and the
        // sends of the day are the growth since then. With a start of 5 and a limit of 2, totals
        // of 5 and 6 pass and 7 does not.
        const int sentBefore = stored.exists() ? stored.get() : event.getSentCount();
        // A total below the stored one means that the event's count has fallen, so the starting
        // point is lowered for later askings; this asking still uses the old one.
        if (!stored.exists() || sentBefore > event.getSentCount())
            stored.set(event.getSentCount());
        return std::int64_t{event.getSentCount()} - sentBefore < limits.at(day);
    };
}

} // namespace

// The keys must stay as the configurations spell them, "countrys" included.
const AWESingleCondition::Catalogue AWESingleCondition::ofUser{
    {"showInterstitialAd", AWECShowInterNum},
    {"showVideoAd", AWECShowVideoAd},
    {"adShowNum", AWECAdShowNum},
    {"showAdInMins", AWECShowAdInMins},
    {"connectionRate", AWECConnectionRate},
    {"interShowRate", AWECInterShowRate},
    {"userGroup", AWECUserGroup},
    {"countrys", AWECCountry},
    {"appType", AWECAppType},
    {"channelName", AWECChannelName},
    {"subChannelName", AWECSubChannelName},
    {"custom", AWECCustom},
    {"customInt", AWECCustomIntCondition},
    {"maxLevel", AWECMaxLevel},
    {"totalLevelPlayTime", AWECTotalLevelPlayTime},
    {"totalOpenLevelNum", AWECTotalOpenLevelNum},
    {"totalFinishDistinctNum", AWECTotalFinishDistinctNum},
    {"otherEvent", AWECOtherEvent},
    {"hasBeenSent", AWECHasBeenSent},
    {"daySendLimit", AWECDaySendLimit},
};

} // namespace ad::event
