/*
 * An empty "or" needs its own test, since `any_of` over no children is false while `all_of` is
 * true.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/Condition.h"

#include <algorithm>

bool GorvanSDK::CompositeCondition::evaluate() const {
    if (_type == CompositeConditionType::And)
        return std::ranges::all_of(_children, &Condition::evaluate);
    return _children.empty() || std::ranges::any_of(_children, &Condition::evaluate);
}
