#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdUserGroupMethod.h"

#include <memory>

namespace ad {

/// A rule set's user groups, for the grouping strategy. Their key says by which method one is chosen.
class AdUserGroupAction {
public:
    static bool isIn(const engine::Json& ruleSet);

    explicit AdUserGroupAction(const engine::Json& ruleSet);

    /// Null when none fits.
    const UserGroupConfig* getUserGroupResult(AdShowType format) const;
    /// That group's order; empty without one.
    std::vector<std::string> getAdIdList(AdShowType format) const;

private:
    std::unique_ptr<AdUserGroupMethod> _method;
};

} // namespace ad
