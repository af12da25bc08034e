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

/// A list of user groups, and a way to choose the player's from the history of shows. Null stands for none.
class AdUserGroupMethod {
public:
    virtual ~AdUserGroupMethod() = default;

    const UserGroupConfig* getUserGroupResult(AdShowType format) const {
        return _formats.contains(format) ? choose(format) : nullptr;
    }

protected:
    /// Reports of faults name the `owner`, and call a group's worth `ecpmLabel`.
    AdUserGroupMethod(const engine::Json& config, const char* owner, const char* ecpmLabel = "group ecpm");

    std::vector<UserGroupConfig> _groups;

private:
    virtual const UserGroupConfig* choose(AdShowType format) const = 0;

    std::set<AdShowType> _formats;
};

/// By the worth of the first interstitials.
class AdSetUserGroupMethod : public AdUserGroupMethod {
public:
    explicit AdSetUserGroupMethod(const engine::Json& config);

    /// The dearest group that the price reaches, or else the cheapest.
    const UserGroupConfig* determineUserGroup(double price) const;

private:
    const UserGroupConfig* choose(AdShowType format) const override;
};

/// The first group, for a player who has once seen an interstitial of exceptional worth.
class AdDynamicSetUserGroupMethod : public AdUserGroupMethod {
public:
    explicit AdDynamicSetUserGroupMethod(const engine::Json& config)
        : AdUserGroupMethod(config, "AdDynamicSetUserGroupMethod") {}

    static bool shouldUseDynamicGroup();

private:
    const UserGroupConfig* choose(AdShowType format) const override;
};

/// What the two methods share that go by the days with ads and by today's shows. The first group that fits is chosen.
class AdUserGroupDayHourMethod : public AdUserGroupMethod {
public:
    /// 1 for an unknown name.
    int getMaxDayInGroup(const std::string& name) const;

protected:
    using AdUserGroupMethod::AdUserGroupMethod;

    const UserGroupConfig* firstThatFits(double price, int days, int count) const;
};

/// The worth of the first interstitials must reach the group's as well.
class AdSetUserGroupDayHourMethod : public AdUserGroupDayHourMethod {
public:
    explicit AdSetUserGroupDayHourMethod(const engine::Json& config)
        : AdUserGroupDayHourMethod(config, "AdSetUserGroupDayHourMethod", "group ecmp") {}

    const UserGroupConfig* determineUserGroupByDayAndCount(double price, int days, int count) const {
        return firstThatFits(price, days, count);
    }

private:
    const UserGroupConfig* choose(AdShowType format) const override;
};

/// The groups' worth is not looked at.
class AdDynamicSetUserGroupDayHourMethod : public AdUserGroupDayHourMethod {
public:
    explicit AdDynamicSetUserGroupDayHourMethod(const engine::Json& config)
        : AdUserGroupDayHourMethod(config, "AdDynamicSetUserGroupDayHourMethod") {}

    const UserGroupConfig* determineUserGroupByDayAndCount(int days, int count) const;

private:
    const UserGroupConfig* choose(AdShowType format) const override;
};

} // namespace ad
