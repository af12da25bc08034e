/*
 * Turns the JSON of a rule into a tree of conditions that can be evaluated again and again.
 * `parseConfig` reads the "type": "and" and "or" recurse through `parseComposite`, and other names
 * are looked up in a table whose row says how to measure the quantity, which extra key to read and
 * how to read the value. A leaf copies what it needs while it is built, so the JSON may go away
 * afterwards. Evaluation then asks the service singletons for the present quantity and compares it
 * with the stored value.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConditionCatalogue.h"

#include "gorvan_sdk/GorVanClass/Base/Comparison.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdGlobalData.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConfigCheck.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Config/CountryUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LevelActionStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"
#include "gorvan_sdk/GorVanClass/Tool/Stopwatches.h"

using engine::Json;
using namespace GorvanSDK;

namespace ad {
namespace {

/// Which shows or requests a leaf speaks of.
struct Subject {
    // Stays in force where a leaf names no format or an unknown one. Measures made with `ask`
    // ignore the subject altogether.
    AdShowType format = AdShowType::Interstitial;
    int showCount = 0;
};

/// Without a value the leaf is false, whatever its operator.
using Quantity = std::optional<double>;
using Measure = Quantity (*)(Subject);

// How "value" is read: `Flag` wants a bool and takes no operator, the other two want a number, and
// `Price` reads it as a double where `Whole` reads an integer.
enum class Value { Whole, Price, Flag };
/// The key that a type reads besides "value" and "operator".
enum class Extra { None, ShowCount, AdShowType, ShowType, ShowTypeFirst };

// One row of the catalogue. The measure is a plain function pointer without state, so whatever
// varies between two leaves of one type has to travel in the `Subject`.
struct LeafType {
    std::string_view name;
    /// Its name in reports.
    std::string_view owner;
    Measure measure;
    Extra extra = Extra::None;
    Value value = Value::Whole;
};

// Declared for use inside `decltype` and never called, so it needs no body. It deduces the class
// from a pointer to one of its methods, which lets a table row name just the method.
template <class Service, class Result>
Service* serviceOf(Result Service::*);

/// What a service answers to these arguments.
template <auto kMethod, auto... kArguments>
Quantity ask(Subject) {
    using Service = std::remove_pointer_t<decltype(serviceOf(kMethod))>;
    // The singleton is fetched at each evaluation and not when the rule is parsed. A bool answer
    // becomes 1 or 0.
    return (Service::getInstance()->*kMethod)(kArguments...);
}

/// What a service answers for the leaf's format.
template <auto kMethod>
Quantity askOfFormat(Subject subject) {
    using Service = std::remove_pointer_t<decltype(serviceOf(kMethod))>;
    return (Service::getInstance()->*kMethod)(subject.format);
}

template <auto kShow>
Quantity secondsSince(Subject) {
    // An empty gap must stay empty and not become 0, or a rule such as "less than 30 seconds ago"
    // would hold for a show that has no time.
    const std::optional<std::int64_t> gap = (AdGlobalData::getInstance()->*kShow)().millisecondsAgo();
    // The division is between integers, so part seconds are dropped: 45,900 ms count as 45.
    return gap ? Quantity(*gap / 1000) : std::nullopt;
}

Quantity bestOfFirstShows(Subject subject) {
    return GorvanAdStatistics::getInstance()->getMaxPriceOfBeginAdShow(subject.format, subject.showCount);
}

Quantity secondsSinceFirstLaunch(Subject) {
    return GorvanTool::getIntervalSecForFirstLaunch();
}

Quantity secondsOfThisRun(Subject) {
    return GorvanTool::getInstance()->getIntervalTimeForStart(gorvan::stopwatch::kLaunch);
}

// The stored total and the running stopwatch are added, so that the time of the present stretch
// counts too.
Quantity secondsOfPlay(Subject) {
    const double stored = GorvanUserData::getInstance()->getGameTotalTimeSec();
    return stored + GorvanTool::getInstance()->getIntervalTimeForStart(gorvan::stopwatch::kGame);
}

// Yields 1 or 0, and both are values. As the table row reads a whole number, a rule states this
// with a numeric "value" and an operator, unlike the bool of "is_new_user".
Quantity isInDevelopedCountry(Subject) {
    return CountryUtils::getInstance()->isDevelopedCountry(AdWorthUtils::getInstance()->getUserCountry());
}

// A negative status is raised to 0, so that a rule which compares with 0 covers it as well.
Quantity lastRequestFilled(Subject subject) {
    return std::max(0, GorvanUserData::getInstance()->getLastAdRequestStatus(subject.format));
}

using Shows = GorvanAdStatistics;
using Levels = LevelActionStatistics;
using Days = GameTimeDataMonitor;
using User = GorvanUserData;
constexpr AdShowType kInter = AdShowType::Interstitial;

// The first column is what rule files write in "type" and has to stay unique, because the search
// takes the first match. Some names share one measure: "total_login_count" and "launch_count", or
// "session_complete_level_count" and "session_level_complete_count". "ecpm" fixes at 3 the count
// that "inter_first_max" takes from the rule's "showCount".
const LeafType kLeafTypes[] = {
    {"is_new_user", "AdRuleConditionIsNewUser", ask<&User::getIsFirstInstallVersion>, Extra::None, Value::Flag},
    {"inter_show_count", "AdRuleConditionInterShowCount", ask<&Shows::queryAdShowCount, kInter>},
    {"video_show_count", "AdRuleConditionVideoShowCount", ask<&Shows::queryAdShowCount, AdShowType::Video>},
    {"inter_first_max", "AdRuleConditionInterShowMaxValue", bestOfFirstShows, Extra::ShowCount, Value::Price},
    {"max_level_id", "ConditionMaxLevelId", ask<&User::getMaxLevel>},
    {"today_ad_show_count", "ConditionTodayAdShowCount", askOfFormat<&Shows::queryAdShowCountInDay>, Extra::AdShowType},
    {"session_complete_level_count", "ConditionSessionCompleteLevelCount", ask<&Levels::getSessionLevelCount>},
    {"active_day_count", "ConditionActiveDayCount", ask<&Levels::getLevelFinishedDays>},
    {"login_day", "ConditionLoginDay", ask<&Days::getCurrentDayIndex>},
    {"session_count", "ConditionSessionCount", ask<&Days::getTotalSessionCount>},
    {"last_session_day_interval", "ConditionLastSessionDayInterval", ask<&Days::getIntervalDayForLastSession>},
    {"time_limit", "ConditionTimeLimit", secondsSinceFirstLaunch},
    {"launch_time_interval", "ConditionLaunchTimeInterval", secondsOfThisRun},
    {"play_time_sec", "ConditionPlayTimeSec", secondsOfPlay},
    {"inter_show_gap", "ConditionInterShowGap", secondsSince<&AdGlobalData::lastInterstitial>},
    {"video_show_gap", "ConditionVideoShowGap", secondsSince<&AdGlobalData::lastVideo>},
    {"total_login_count", "ConditionTotalLoginDay", ask<&User::getLoginGameNum>},
    {"show_count", "ConditionShowCount", askOfFormat<&Shows::queryAdShowCount>, Extra::ShowTypeFirst},
    {"ecpm", "ConditionEcpm", ask<&Shows::getMaxPriceOfBeginAdShow, kInter, 3>, Extra::None, Value::Price},
    {"is_developed_countries", "ConditionIsDevelopedCountries", isInDevelopedCountry},
    {"one_of_ecpm", "ConditionOneOfEcpm", ask<&Shows::getHistoryMaxPriceOfAdShow, kInter>, Extra::None, Value::Price},
    {"launch_count", "ConditionLaunchCount", ask<&User::getLoginGameNum>},
    {"today_launch_count", "ConditionTodayLaunchCount", ask<&event::AdWorthEventDataUtils::getTodayLoginCount>},
    {"last_success", "ConditionLastSuccess", lastRequestFilled, Extra::ShowType},
    {"launch_request_count", "ConditionLaunchRequestCount", askOfFormat<&User::getLaunchAdRequestCount>,
     Extra::ShowType},
    {"launch_show_count", "ConditionLaunchShowCount", askOfFormat<&User::getLaunchAdShowCount>, Extra::ShowType},
    {"today_level_complete_count", "ConditionTodayLevelCompleteCount", ask<&Levels::getLevelCountInDay>},
    {"last_foreground_seconds", "ConditionLastForegroundSeconds", ask<&Days::getLastForegroundSeconds>},
    {"session_level_complete_count", "ConditionSessionLevelCompleteCount", ask<&Levels::getSessionLevelCount>},
    {"today_session_count", "ConditionTodaySessionCount", ask<&Days::getTodaySessionCountByRealDate>},
};

/// Holds one quantity against a configured value. Of operator and format, the first that has an unknown name ends the
/// reading, and what is left keeps its default.
class LeafCondition : public Condition {
public:
    // `type` is needed during construction alone; the measure is copied out of it.
    LeafCondition(const LeafType& type, const Json& config) : _measure(type.measure) {
        const ConfigCheck check(type.owner);
        // A flag returns before an operator is read, so the comparison stays at its default,
        // equality. With "value" false, "is_new_user" holds when the service answers false, as 0
        // equals 0.
        if (type.value == Value::Flag) {
            check.require(config["value"].isBool(), "value is not bool");
            _value = config["value"].asBool();
            return;
        }
        const Json& value = check.number(config, "value");
        _value = type.value == Value::Whole ? value.asInt() : value.asDouble();
        readSubjectAndOperator(check, config, type.extra);
    }

    bool evaluate() const override {
        const Quantity quantity = _measure(_subject);
        // The test for a value comes first, so that a missing quantity is never dereferenced and
        // makes even an "unequal" false.
        return quantity && compare(_operator, *quantity, _value);
    }

private:
    // The order of reading decides what survives a fault. For `ShowTypeFirst` a bad format leaves
    // the operator at equality; for the other two format keys a bad operator leaves the format at
    // interstitial.
    void readSubjectAndOperator(const ConfigCheck& check, const Json& config, Extra extra) {
        if (extra == Extra::ShowCount)
            _subject.showCount = check.number(config, "showCount").asInt();
        if (extra == Extra::ShowTypeFirst) {
            // The name "Unknown" is refused here before the name table is asked. The other types
            // that read a format leave that decision to the table.
            if (!check.require(config["show_type"] != Json("Unknown"), "invalid show_type") ||
                !readFormat(check, config, "show_type"))
                return;
        }
        const auto operation = check.known(kOperatorNames.find(check.text(config, "operator")), "operator");
        if (!operation)
            return;
        _operator = *operation;
        if (extra == Extra::AdShowType || extra == Extra::ShowType)
            readFormat(check, config, extra == Extra::AdShowType ? "adShowType" : "show_type");
    }

    // Returns whether the name was known. An unknown one leaves the format as it was.
    bool readFormat(const ConfigCheck& check, const Json& config, const std::string& key) {
        const auto format = check.known(kAdShowTypeNames.find(check.text(config, key)), key);
        _subject.format = format.value_or(_subject.format);
        return format.has_value();
    }

    Measure _measure;
    Subject _subject;
    OperatorType _operator = OperatorType::EQ;
    double _value = 0;
};

// Children are built by `parseConfig` itself, so composites nest to whatever depth the file has.
// None of them is null, which evaluation relies on.
ConditionPtr parseComposite(CompositeConditionType type, const Json& config) {
    auto composite = std::make_unique<CompositeCondition>(type);
    for (const Json& child : config["conditions"].asArray())
        composite->addCondition(parseConfig(child));
    return composite;
}

} // namespace

ConditionPtr parseConfig(const Json& config) {
    const ConfigCheck check("AdRuleGroupCondition");
    check.require(config.isObject(), "not object");
    // This has to come before "type" is read, or an empty condition, which is allowed, would be
    // reported for its missing type.
    if (config.asObject().empty())
        return std::make_unique<TrueCondition>();

    const std::string& name = check.text(config, "type");
    if (name == "and" || name == "or")
        return parseComposite(name == "or" ? CompositeConditionType::Or : CompositeConditionType::And, config);
    const LeafType* type = std::ranges::find(kLeafTypes, name, &LeafType::name);
    // The end of the table must be ruled out before the row is used. The false leaf that stands in
    // for an unknown type fails an "and" around it, while an "or" can still hold through another
    // child.
    if (!check.require(type != std::end(kLeafTypes), "invalid type"))
        return std::make_unique<FalseCondition>();
    return std::make_unique<LeafCondition>(*type, config);
}

} // namespace ad
