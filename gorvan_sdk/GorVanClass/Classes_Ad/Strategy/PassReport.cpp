/*
 * Measures a pass and sends its analytics event with the common properties added. startTiming must
 * come before send; otherwise the start counts as 0 and the duration is the whole wall clock time.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PassReport.h"

#include "engine/base/Clock.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"

namespace ad {

std::string PassReport::joined(std::span<const std::string> items) {
    std::string text;
    // The first item is known by its address, so equal texts do not confuse it: "a", "a" gives
    // "a,a".
    for (const std::string& item : items)
        text += (&item == items.data() ? "" : ",") + item;
    return text;
}

void PassReport::startTiming() {
    _startTime = engine::Clock::wallMilliseconds();
}

void PassReport::send(const std::string& event, AdShowType format, const std::string& poolName,
                      Properties properties) const {
    // Read once, so that the reported end and duration agree.
    const std::int64_t endTime = engine::Clock::wallMilliseconds();
    // insert keeps existing keys, so a property that the caller has set wins over the common one.
    properties.insert({
        {"show_count", std::to_string(GorvanAdStatistics::getInstance()->queryAdShowCount(format))},
        {"country", AdWorthUtils::getInstance()->getUserCountry()},
        {"platform", poolName},
        {"ad_show_type", std::string(kAdShowTypeNames.nameOf(format))},
        {"strategy_start_time", std::to_string(_startTime)},
        {"strategy_end_time", std::to_string(endTime)},
        {"strategy_duration_ms", std::to_string(endTime - _startTime)},
    });
    kivAnalytics::KivGoogleAnalytics::getInstance()->_onKivANACustomEvent(event, properties);
}

} // namespace ad
