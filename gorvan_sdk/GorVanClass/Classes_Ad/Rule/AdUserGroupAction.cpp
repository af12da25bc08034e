/*
 * Finds out which kind of user group rule a rule set holds and passes the questions on to the
 * matching method. A table ties each key to a function that builds its method; isIn() and the
 * constructor both search it, so they agree on what counts as a user group rule.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdUserGroupAction.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConfigCheck.h"

using engine::Json;

namespace ad {
namespace {

struct Variant {
    const char* key;
    std::unique_ptr<AdUserGroupMethod> (*read)(const Json& config);
};

// Gives the constructors one common signature, so that the table can hold them as plain function
// pointers.
template <class Method>
std::unique_ptr<AdUserGroupMethod> readAs(const Json& config) {
    return std::make_unique<Method>(config);
}

/// Of several in one rule set, the first counts.
constexpr Variant kVariants[] = {
    {"SetUserGroup", readAs<AdSetUserGroupMethod>},
    {"DynamicSetUserGroup", readAs<AdDynamicSetUserGroupMethod>},
    {"SetUserGroupDayHour", readAs<AdSetUserGroupDayHourMethod>},
    {"DynamicSetUserGroupDayHour", readAs<AdDynamicSetUserGroupDayHourMethod>},
};

// The table's order decides, not the file's: with "DynamicSetUserGroup" and "SetUserGroup" both
// present, "SetUserGroup" is taken.
const Variant* variantOf(const Json& ruleSet) {
    for (const Variant& variant : kVariants)
        if (ruleSet.contains(variant.key))
            return &variant;
    return nullptr;
}

} // namespace

bool AdUserGroupAction::isIn(const Json& ruleSet) {
    return variantOf(ruleSet) != nullptr;
}

AdUserGroupAction::AdUserGroupAction(const Json& ruleSet) {
    const ConfigCheck check("AdUserGroupAction");
    check.require(ruleSet.isObject(), "not object");
    if (const Variant* variant = variantOf(ruleSet); check.require(variant != nullptr, "unknown user group type"))
        _method = variant->read(ruleSet[variant->key]);
}

// Without a known key there is no method, and the answer is null.
const UserGroupConfig* AdUserGroupAction::getUserGroupResult(AdShowType format) const {
    return _method ? _method->getUserGroupResult(format) : nullptr;
}

std::vector<std::string> AdUserGroupAction::getAdIdList(AdShowType format) const {
    const UserGroupConfig* group = getUserGroupResult(format);
    return group ? group->adIds : std::vector<std::string>();
}

} // namespace ad
