/*
 * Turns a configuration's nested conditions into one callable that judges an event. A group builds
 * its members by recursion, looks up the others in the catalogues, and is then moved into the
 * returned lambda, which owns the whole tree.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWECondition.h"

namespace ad::event {
namespace {

/// Keys are unique, so a second group of one object is "and1" or the like.
bool isGroup(const std::string& key) {
    // Only the exact word "or" counts, so two such groups side by side need wrapping: "and1":
    // {"or": ...}, "and2": {"or": ...}.
    return key == "or" || key.starts_with("and");
}

} // namespace

AWECondition AWECombinedCondition::create(const std::string& operatorWord, const Items& members) {
    QZASSERT(isGroup(operatorWord), "【AWE】无法识别的逻辑运算符！");
    AWECombinedCondition group;
    group._isAnd = operatorWord != "or";
    for (const auto& [key, items] : members.asObject())
        group._members.push_back(isGroup(key) ? create(key, items) : AWESingleCondition::create(key, items));
    return [group = std::move(group)](const AdWorthEvent& event) { return group.getResult(event); };
}

bool AWECombinedCondition::getResult(const AdWorthEvent& event) const {
    const auto holds = [&](const AWECondition& member) { return member.getResult(event); };
    // An empty and-group holds, an empty or-group does not. Evaluation stops at the first member
    // that decides.
    return _isAnd ? std::ranges::all_of(_members, holds) : std::ranges::any_of(_members, holds);
}

AWECondition AWESingleCondition::create(const std::string& name, const Items& items) {
    for (const Catalogue* catalogue : {&ofTime, &ofWorth, &ofUser})
        if (const auto make = catalogue->find(name))
            return (*make)(items);
    QZASSERT(name == "default", "【AWE】无法识别的条件类型 " + name + "！");
    return never;
}

} // namespace ad::event
