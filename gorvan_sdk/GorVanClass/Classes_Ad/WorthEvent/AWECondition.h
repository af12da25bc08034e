#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWEReading.h"

#include <concepts>
#include <functional>

namespace ad::event {

class AdWorthEvent;

/// Whether an event may be sent. Some conditions move stored worth while they are asked, so the order in which they
/// are, and that the asking stops early, is behaviour.
class AWECondition {
public:
    template <std::predicate<const AdWorthEvent&> Test>
    AWECondition(Test test) : _test(std::move(test)) {}

    bool getResult(const AdWorthEvent& event) const { return _test(event); }

private:
    std::function<bool(const AdWorthEvent&)> _test;
};

/// An "and" or "or" group of an object's members, in the byte order of their keys.
class AWECombinedCondition {
public:
    static AWECondition create(const std::string& operatorWord, const Items& members);

    bool getResult(const AdWorthEvent& event) const;

private:
    bool _isAnd = true;
    std::vector<AWECondition> _members;
};

/// The leaves, by the key under which they stand. A new one is a function and a row in one of the three catalogues.
struct AWESingleCondition {
    using Catalogue = gorvan::NameTable<AWECondition (*)(const Items&)>;

    static AWECondition create(const std::string& name, const Items& items);

    static const Catalogue ofTime, ofWorth, ofUser;
};

// What the leaves are made of.

/// For one whose configuration is faulty.
inline bool never(const AdWorthEvent&) {
    return false;
}

/// The commonest leaf: what `measure` gives, held against a threshold by the operator of `items`.
template <class Number, class Measure>
AWECondition compared(const Items& items, Measure measure, Number threshold) {
    return [=, holds = AWERelationalOperator(items)](const AdWorthEvent&) { return holds(measure(), threshold); };
}

/// The same, but false for a negative threshold.
template <class Number, class Measure>
AWECondition comparedUnlessNegative(const Items& items, Measure measure, Number threshold) {
    return threshold < 0 ? never : compared(items, measure, threshold);
}

} // namespace ad::event
