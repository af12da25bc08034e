#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

#include <set>

namespace ad {

/// Players of about one worth, and the order in which a pool's layers are requested for them.
struct UserGroupConfig {
    static constexpr int kAny = -1;

    /// The least worth of their first interstitials.
    double ecpm = 0;
    std::string name;
    /// Layers, counted from 1.
    std::vector<std::string> adIds;
    /// The number of days on which they have seen ads. The last day listed for a name stands for all later ones.
    int day = kAny;
    /// The fewest and the most shows today; the most may be `kAny`.
    std::vector<int> count;
};

/// A rule set's user groups, for the grouping strategy, with one of four ways to choose among them.
class AdUserGroupAction {
public:
    static bool isIn(const engine::Json& ruleSet);
    explicit AdUserGroupAction(const engine::Json& ruleSet);

    /// Null when none fits.
    const UserGroupConfig* getUserGroupResult(AdShowType format) const;

private:
    enum class Method { ByWorth, ByBestShow, ByWorthDayAndCount, ByDayAndCount };
    struct Variant;

    static const Variant* variantOf(const engine::Json& ruleSet);
    static bool shouldUseDynamicGroup();
    const UserGroupConfig* determineUserGroup(double price) const;
    /// Without a price, the groups' worth is not looked at.
    const UserGroupConfig* determineUserGroupByDayAndCount(std::optional<double> price, AdShowType format) const;
    int getMaxDayInGroup(const std::string& name) const;

    Method _method = Method::ByWorth;
    std::set<AdShowType> _formats;
    std::vector<UserGroupConfig> _groups;
};

} // namespace ad
