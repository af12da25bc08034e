#pragma once

#include "engine/action/Action.h"

namespace engine {

/// Runs another action along a curve. A subclass gives the curve.
class EaseAction : public IntervalAction {
public:
    explicit EaseAction(Action* inner) : IntervalAction(inner->getDuration()), _inner(inner) {}

    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float t) override { _inner->update(curve(t)); }
    virtual Action* getInnerAction() const { return _inner; }

protected:
    virtual float curve(float t) const = 0;

private:
    RefPtr<Action> _inner;
};

} // namespace engine
