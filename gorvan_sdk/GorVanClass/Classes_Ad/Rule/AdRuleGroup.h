#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/Condition.h"

namespace ad {

/// A kind of player: a condition, and the rule sets that apply while it holds.
class AdRuleGroup {
public:
    explicit AdRuleGroup(const engine::Json& config);

    bool evaluate() const { return _condition->evaluate(); }
    const std::string& getName() const { return _name; }
    /// Empty where the file gives none.
    const std::string& getNamespace() const { return _namespace; }
    int getPriority() const { return _priority; }
    const std::vector<std::string>& getRuleSets() const { return _ruleSets; }

private:
    std::string _name;
    std::string _namespace;
    int _priority;
    std::vector<std::string> _ruleSets;
    GorvanSDK::ConditionPtr _condition;
};

} // namespace ad
