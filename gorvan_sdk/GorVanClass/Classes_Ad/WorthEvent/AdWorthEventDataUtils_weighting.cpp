/*
 * Turns an impression's worth into the weighted worth of one key. The event file's named tables
 * become weight types through createWorthRightType, and addWeightKey then attaches a key to a type
 * together with the mode that reads it. For each impression _weightTheWorth multiplies the worth
 * by the coefficient of every type that has a mode for the key. Types must therefore be created
 * before keys are attached, and a coefficient of 1 means no change.
 */
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/Base/NameTable.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWEReading.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"

using namespace engine;

namespace ad::event {

using WeightType = AdWorthEventDataUtils::worthWeightType;
/// One way of reading a weight type: it gives the coefficient for this moment.
using WorthWeightMode = float (*)(const WeightType&, TimeType);

/// A named object of the event file. Most modes read its members as steps, one reads them as patterns.
struct AdWorthEventDataUtils::worthWeightType {
    // Must stay declared before steps, whose initializer reads it.
    Json config;
    // Each key is the lower bound of its step, and the map's order is what lets at() search for
    // the first bound above x.
    std::map<int, float> steps = _jsonObject2IntFloatMap(config);
    std::vector<std::pair<WholeMatch, float>> patterns;
    // By worth key. Several keys can share one type and still read it in different modes.
    std::map<int, WorthWeightMode> modes;

    /// The value of the last step that is not above x.
    float at(double x) const {
        // With steps 1: 0.5 and 3: 2, an x of 0 gives 1, 2 gives 0.5 and anything from 3 up gives
        // 2. A type without steps gives 1.
        const auto above = std::ranges::find_if(steps, [x](const auto& step) { return step.first > x; });
        return above == steps.begin() ? 1 : std::prev(above)->second;
    }
};

namespace {

GameTimeDataMonitor& playTime() {
    return *GameTimeDataMonitor::getInstance();
}

/// Nothing while the user has played too few days for a rank to mean much.
std::optional<double> rankOfLastDay(TimeType time) {
    constexpr int kFirstRankedDay = 7;
    constexpr int kFewestActiveDays = 4;
    const bool utc = time != TimeType::LOCAL;
    // Days count from 0, so a rank first exists on the eighth day.
    if (getUserDays(time) < kFirstRankedDay || playTime().getActiveLoginDays(utc) < kFewestActiveDays)
        return std::nullopt;
    return playTime().getRankPercentForLastDay(utc);
}

float _getCoefLoginDayMax(const WeightType& type, TimeType time) {
    return type.at(getUserDays(time));
}

float _getCoefLoginDay(const WeightType& type, TimeType time) {
    // Past the last step this falls back to 1, where loginDayMax holds the last value: with a last
    // step of 3: 2, day 4 gives 1 here and 2 there. The test for empty steps must come first, as
    // rbegin() needs an element.
    return type.steps.empty() || getUserDays(time) > type.steps.rbegin()->first ? 1 : _getCoefLoginDayMax(type, time);
}

float _getCoefDayTime(const WeightType& type, TimeType time) {
    return type.at(todayPlayMinutes(time));
}

float _getCoefDayTimeExceptDay0(const WeightType& type, TimeType time) {
    // The first 30 minutes of day 0 count half, whatever the steps say.
    return todayPlayMinutes(time) < 30 && getUserDays(time) == 0 ? 0.5f : _getCoefDayTime(type, time);
}

template <int EndDay>
float _getCoefDayTimeRank8_n(const WeightType& type, TimeType time) {
    const auto rank = rankOfLastDay(time);
    // EndDay is exclusive and days count from 0, so 14 covers days 7 to 13, the eighth to the
    // fourteenth.
    return rank && getUserDays(time) < EndDay ? type.at(*rank) : 1;
}

float _getCoefDayTimeRank1_60(const WeightType& type, TimeType time) {
    constexpr int kFirstDayOfSecondTable = 14;
    constexpr int kSecondTable = 101;
    const auto rank = rankOfLastDay(time);
    // Both tables share one set of steps, the second moved up by 101: a rank of 25 looks up 25
    // before day 14 and 126 from then on. The second needs a step at 101, or its lowest ranks fall
    // back to the last step of the first. A user without a rank gets 0.2, not 1.
    return rank ? type.at(*rank + (getUserDays(time) < kFirstDayOfSecondTable ? 0 : kSecondTable)) : 0.2f;
}

float _getCoefPlayTimeRatioOfDay1(const WeightType& type, TimeType) {
    // All or nothing: until a ratio is reached, impressions add no worth under the key.
    return reachesAnyRatio(type.steps, playTime().getPlayTimeInDaySec(1, true)) ? 1 : 0;
}

float _getCoefTotalLoginDay(const WeightType& type, TimeType time) {
    // Needs a step for exactly this number of days; unlike at(), it does not carry an earlier step
    // forward.
    const auto exact = type.steps.find(totalLogInDays(time));
    return exact == type.steps.end() ? 1 : exact->second;
}

float _getCoefSubChannelWeight(const WeightType& type, TimeType) {
    const std::string subChannel = adsource::AdSourceUtils::getInstance()->getCurrentSubChannelFrom();
    // The first pattern that matches wins, so overlapping patterns depend on the order of the
    // object's members.
    for (const auto& [matches, weight] : type.patterns)
        if (matches(subChannel))
            return weight;
    return 1;
}

float _getCoefInterShowRate(const WeightType& type, TimeType) {
    const float rate = AdWorthEventDataUtils::getInstance()->getInterShowRate();
    // A negative rate means that no interstitial has been due yet, which must not cost any worth.
    // A rate of 0 means that none of those due was shown, and then nothing counts.
    if (rate <= 0)
        return rate < 0 ? 1 : 0;
    return type.at(std::trunc(rate * 100) - 1); // The last step strictly below the percentage.
}

float _getCoefInterShowRateSquare(const WeightType&, TimeType) {
    const double rate = std::max(AdWorthEventDataUtils::getInstance()->getInterShowRate(), 0.0f);
    // Reads no steps. A rate of 0.4 gives about 0.25, anything from 0.9 up gives 1, and both 0 and
    // the -1 of no data give about 0.01.
    return static_cast<float>(std::pow(std::min(rate + 0.1, 1.0), 2));
}

template <int Minutes>
float _getCoefDaysOverMin_n(const WeightType& type, TimeType) {
    return type.at(playTime().getDaysOverMinutes(Minutes, false));
}

float _getCoefTodayLoginCount(const WeightType& type, TimeType) {
    return type.at(AdWorthEventDataUtils::getInstance()->getTodayLoginCount());
}

// The mode names as the event file writes them. dayTime and dayTimeMax can share a function
// because at() already holds the last step's value.
const gorvan::NameTable<WorthWeightMode> weightModeNames{
    {"loginDay", _getCoefLoginDay},
    {"loginDayMax", _getCoefLoginDayMax},
    {"dayTime", _getCoefDayTime},
    {"dayTimeMax", _getCoefDayTime},
    {"dayTimeExcDay0", _getCoefDayTimeExceptDay0},
    {"dayTimeRank8_14", _getCoefDayTimeRank8_n<14>},
    {"dayTimeRank8_30", _getCoefDayTimeRank8_n<30>},
    {"dayTimeRank1_60", _getCoefDayTimeRank1_60},
    {"playTimeRatioOfDay1", _getCoefPlayTimeRatioOfDay1},
    {"totalLoginDay", _getCoefTotalLoginDay},
    {"subChannelWeight", _getCoefSubChannelWeight},
    {"interShowRate", _getCoefInterShowRate},
    {"interShowRateSquare", _getCoefInterShowRateSquare},
    {"todayLoginCount", _getCoefTodayLoginCount},
    {"days50Min", _getCoefDaysOverMin_n<60>}, // Files rely on the 60; the next name came to mend it.
    {"days50Min_right50", _getCoefDaysOverMin_n<50>},
    {"days40Min", _getCoefDaysOverMin_n<40>},
    {"days30Min", _getCoefDaysOverMin_n<30>},
};

} // namespace

void AdWorthEventDataUtils::createWorthRightType(const std::string& name, const Json& config) {
    // The first definition of a name stands until clearAllKeysWhenRestart.
    _weightTypes.try_emplace(name, std::make_shared<WeightType>(WeightType{config}));
}

void AdWorthEventDataUtils::addWeightKey(int key, const std::string& name, const std::string& modeName) {
    QZASSERT(_weightTypes.contains(name), "没有这种名称的加权! 检查配置文件的extra字段是否配置了此加权名");
    // Does nothing for a known name. For an unknown one it adds an empty type, so that at() below
    // finds an entry.
    createWorthRightType(name, {});
    const auto mode = weightModeNames.find(modeName);
    if (!mode)
        return QZASSERT(false, "不存在的加权方式");
    WeightType& type = *_weightTypes.at(name);
    QZASSERT(!type.modes.contains(key), kRepeatedKey);
    type.modes[key] = *mode;
    // The patterns are built once per type, when the first key asks for this mode; later keys
    // reuse them.
    if (*mode == _getCoefSubChannelWeight && type.patterns.empty())
        for (const auto& [pattern, weight] : type.config.asObject())
            type.patterns.emplace_back(WholeMatch(pattern), weight.asFloat());
}

float AdWorthEventDataUtils::_weightTheWorth(int key, float worth) const {
    // Days and play minutes follow UTC unless the key has an entry of its own.
    const TimeType time = weightedWorthTimeType.contains(key) ? weightedWorthTimeType.at(key) : TimeType::UTC;
    for (const auto& [name, type] : _weightTypes)
        if (const auto mode = type->modes.find(key); mode != type->modes.end())
            worth *= mode->second(*type, time);
    return worth;
}

} // namespace ad::event
