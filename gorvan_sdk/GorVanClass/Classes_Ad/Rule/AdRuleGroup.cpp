/*
 * Reads one entry of the rule file's groups, checks its required fields and has its condition
 * built by parseConfig().
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdRuleGroup.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConditionCatalogue.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConfigCheck.h"

namespace ad {

// Namespace and priority are read without a check, unlike the other fields.
AdRuleGroup::AdRuleGroup(const engine::Json& config)
    : _namespace(config["namespace"].asString()), _priority(config["priority"].asInt()) {
    const ConfigCheck check("AdRuleGroup");
    _name = check.text(config, "name");
    const std::vector<engine::Json>& ruleSets = config["ruleSets"].asArray();
    // An empty array passes, as all_of holds for no elements; a missing list does not.
    check.require(config["ruleSets"].isArray() && std::ranges::all_of(ruleSets, &engine::Json::isString),
                  "ruleSetName is not string");
    for (const engine::Json& name : ruleSets)
        _ruleSets.push_back(name.asString());
    check.require(config["condition"].isObject(), "condition is not object");
    _condition = parseConfig(config["condition"]);
}

} // namespace ad
