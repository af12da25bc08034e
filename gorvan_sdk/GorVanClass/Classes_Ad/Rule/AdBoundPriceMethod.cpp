#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdBoundPriceMethod.h"

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConfigCheck.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"

using engine::Json;

namespace ad {
namespace {

/// The number that a table gives for the latest active day that the player has reached; 0 before the first.
class ActiveDayValue {
public:
    ActiveDayValue(const char* owner, const Json& config, const std::string& key) : _timerKey(owner) {
        const ConfigCheck check(owner);
        for (const Json& row : config["value"].asArray()) {
            const int day = check.number(row, "activeDay").asInt();
            _byDay[day] = check.number(row, key).asFloat();
        }
        _updateBoundPrice();
        engine::Scheduler::getInstance()->schedule(
            this, _timerKey, [this](float) { _updateBoundPrice(); }, engine::Timing::every(kRefreshSeconds));
    }
    ActiveDayValue(const ActiveDayValue&) = delete;
    ~ActiveDayValue() { engine::Scheduler::getInstance()->unschedule(this, _timerKey); }

    float get() const { return _current; }

private:
    static constexpr float kRefreshSeconds = 30;

    void _updateBoundPrice() {
        const auto unreached = _byDay.upper_bound(GameTimeDataMonitor::getInstance()->getActiveLoginDays(false));
        if (unreached != _byDay.begin())
            _current = std::prev(unreached)->second;
    }

    const char* _timerKey;
    std::map<int, float> _byDay;
    float _current = 0;
};

/// The first so many shows of a format. An unknown format has none.
struct FirstShows {
    FirstShows(const ConfigCheck& check, const Json& config)
        : format(check.known(kAdShowTypeNames.find(check.text(config, "ad_show_type")), "ad_show_type")
                     .value_or(AdShowType::Unknown)),
          count(check.number(config, "show_count").asInt()) {}

    AdShowType format;
    int count;
};

class AdActiveDayFixBoundPrice : public AdBoundPriceMethod {
public:
    explicit AdActiveDayFixBoundPrice(const Json& config) : _bound("AdActiveDayFixBoundPrice", config, "bound") {}

    float getBoundPrice() const override { return _bound.get(); }

private:
    ActiveDayValue _bound;
};

class AdPreMaxShowPriceFixBoundPrice : public AdBoundPriceMethod {
public:
    explicit AdPreMaxShowPriceFixBoundPrice(const Json& config)
        : _shows(ConfigCheck(kName), config), _ratio(ConfigCheck(kName).number(config, "ratio").asFloat()) {}

    float getBoundPrice() const override {
        return GorvanAdStatistics::getInstance()->getMaxPriceOfBeginAdShow(_shows.format, _shows.count) * _ratio;
    }

private:
    static constexpr char kName[] = "AdPreMaxShowPriceFixBoundPrice";

    FirstShows _shows;
    float _ratio;
};

class AdActiveDayRatioBoundPrice : public AdBoundPriceMethod {
public:
    explicit AdActiveDayRatioBoundPrice(const Json& config)
        : _shows(ConfigCheck(kName), config), _ratio(kName, config, "ratio") {}

    float getBoundPrice() const override {
        return GorvanAdStatistics::getInstance()->getAvgPriceOfTodayBeginAdSHow(_shows.format, _shows.count) *
               _ratio.get();
    }

private:
    static constexpr char kName[] = "AdActiveDayRatioBoundPrice";

    FirstShows _shows;
    ActiveDayValue _ratio;
};

} // namespace

std::unique_ptr<AdBoundPriceMethod> generateBoundPriceMethod(const std::string& type, const Json& config) {
    if (type == "active_day_ratio")
        return std::make_unique<AdActiveDayRatioBoundPrice>(config);
    if (type == "first_max_ratio")
        return std::make_unique<AdPreMaxShowPriceFixBoundPrice>(config);
    if (type == "ActiveDayFix")
        return std::make_unique<AdActiveDayFixBoundPrice>(config);
    ConfigCheck("AdBoundPriceAction").require(false, "invalid type");
    return nullptr;
}

} // namespace ad
