#pragma once

#include <memory>
#include <vector>

namespace GorvanSDK {

/// A question about the player's history. Nothing is cached: each evaluation reads the present values.
class Condition {
public:
    virtual ~Condition() = default;
    virtual bool evaluate() const = 0;
};

using ConditionPtr = std::unique_ptr<const Condition>;

template <bool kAnswer>
class FixedCondition : public Condition {
public:
    bool evaluate() const override { return kAnswer; }
};

using TrueCondition = FixedCondition<true>;
using FalseCondition = FixedCondition<false>;

enum class CompositeConditionType { And, Or };

/// Stops at the first child that decides. Without children it holds, also as an "or".
class CompositeCondition : public Condition {
public:
    explicit CompositeCondition(CompositeConditionType type) : _type(type) {}

    void addCondition(ConditionPtr child) { _children.push_back(std::move(child)); }
    bool evaluate() const override;

private:
    CompositeConditionType _type;
    std::vector<ConditionPtr> _children;
};

} // namespace GorvanSDK
