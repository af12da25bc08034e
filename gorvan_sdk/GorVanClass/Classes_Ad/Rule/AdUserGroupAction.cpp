#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdUserGroupAction.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConfigCheck.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"

using engine::Json;

namespace ad {

struct AdUserGroupAction::Variant {
    std::string key;
    Method method;
    /// As reports spell it.
    const char* ecpmLabel = "group ecpm";
};

namespace {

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

bool isWithin(const std::vector<int>& range, int count) {
    return range.size() < 2 || (count >= range[0] && (range[1] == UserGroupConfig::kAny || count <= range[1]));
}

double worthOfFirstInterstitials() {
    return GorvanAdStatistics::getInstance()->getMaxPriceOfBeginAdShow(AdShowType::Interstitial, 3);
}

} // namespace

const AdUserGroupAction::Variant* AdUserGroupAction::variantOf(const Json& ruleSet) {
    static const Variant variants[] = {
        {"SetUserGroup", Method::ByWorth},
        {"DynamicSetUserGroup", Method::ByBestShow},
        {"SetUserGroupDayHour", Method::ByWorthDayAndCount, "group ecmp"},
        {"DynamicSetUserGroupDayHour", Method::ByDayAndCount},
    };
    for (const Variant& variant : variants)
        if (ruleSet.contains(variant.key))
            return &variant;
    return nullptr;
}

bool AdUserGroupAction::isIn(const Json& ruleSet) {
    return variantOf(ruleSet) != nullptr;
}

AdUserGroupAction::AdUserGroupAction(const Json& ruleSet) {
    const Variant* variant = variantOf(ruleSet);
    if (!ConfigCheck("AdUserGroupAction").require(variant != nullptr, "unknown user group type"))
        return;
    const std::string owner = "Ad" + variant->key + "Method";
    const ConfigCheck check(owner);
    const Json& config = ruleSet[variant->key];
    check.require(config.isObject(), "not object");

    _method = variant->method;
    _formats = check.formats(check.list(config, "adShowType"), "adShowType");
    for (const Json& group : check.list(config, "groups"))
        _groups.push_back(readGroup(check, group, variant->ecpmLabel));
    if (_method == Method::ByWorth)
        std::ranges::stable_sort(_groups, std::greater(), &UserGroupConfig::ecpm);
}

const UserGroupConfig* AdUserGroupAction::getUserGroupResult(AdShowType format) const {
    if (!_formats.contains(format) || _groups.empty())
        return nullptr;
    switch (_method) {
    case Method::ByWorth: return determineUserGroup(worthOfFirstInterstitials());
    case Method::ByBestShow: return shouldUseDynamicGroup() ? &_groups.front() : nullptr;
    case Method::ByWorthDayAndCount: return determineUserGroupByDayAndCount(worthOfFirstInterstitials(), format);
    case Method::ByDayAndCount: return determineUserGroupByDayAndCount(std::nullopt, format);
    }
    return nullptr;
}

bool AdUserGroupAction::shouldUseDynamicGroup() {
    constexpr float kExceptionalEcpm = 300;
    return GorvanAdStatistics::getInstance()->getHistoryMaxPriceOfAdShow(AdShowType::Interstitial) > kExceptionalEcpm;
}

const UserGroupConfig* AdUserGroupAction::determineUserGroup(double price) const {
    const auto group = std::ranges::find_if(_groups, [&](const UserGroupConfig& each) { return each.ecpm <= price; });
    return group != _groups.end() ? &*group : &_groups.back();
}

const UserGroupConfig* AdUserGroupAction::determineUserGroupByDayAndCount(std::optional<double> price,
                                                                          AdShowType format) const {
    const int days = GorvanAdStatistics::getInstance()->queryAdShowDays();
    const int count = GorvanAdStatistics::getInstance()->queryAdShowCountInDay(format);
    for (const UserGroupConfig& group : _groups) {
        const bool isItsDay = group.day == UserGroupConfig::kAny || days == group.day ||
                              (days > group.day && group.day == getMaxDayInGroup(group.name));
        if ((!price || group.ecpm <= *price) && isItsDay && isWithin(group.count, count))
            return &group;
    }
    return nullptr;
}

int AdUserGroupAction::getMaxDayInGroup(const std::string& name) const {
    int last = std::numeric_limits<int>::min();
    for (const UserGroupConfig& group : _groups)
        if (group.name == name)
            last = std::max(last, group.day);
    return last;
}

} // namespace ad
