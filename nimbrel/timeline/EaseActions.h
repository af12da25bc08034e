#pragma once

#include "engine/action/BezierTiming.h"
#include "engine/action/EaseAction.h"

#include <array>

// The two easings that scene files add to the engine's. Made round null, each is null.
namespace nimbrel {

using engine::tween::bezierByTime;
using engine::tween::cardano;
using engine::tween::crt;
using engine::tween::max;

/// Shows the end of the inner action from the first tick on, and still takes its time.
class KIVEaseInstant : public engine::EaseAction {
public:
    using EaseAction::EaseAction;
    static KIVEaseInstant* create(engine::Action* inner);

    engine::Action* clone() const override { return create(getInnerAction()->clone()); }
    engine::Action* reverse() const override { return create(getInnerAction()->reverse()); }

protected:
    float curve(float t) const override { return t < 0 ? 0 : 1; }
};

/// Eases along a cubic timing curve from (0, 0) to (1, 1).
class EaseBezierByTimeAction : public engine::EaseAction {
public:
    using EaseAction::EaseAction;
    static EaseBezierByTimeAction* create(engine::Action* inner);

    void setBezierParamer(float p1x, float p1y, float p2x, float p2y) { _points = {p1x, p1y, p2x, p2y}; }

    engine::Action* clone() const override { return around(getInnerAction()->clone(), _points); }
    engine::Action* reverse() const override;

protected:
    float curve(float t) const override { return bezierByTime(_points[0], _points[1], _points[2], _points[3], t); }

private:
    using Points = std::array<float, 4>;

    static engine::Action* around(engine::Action* inner, const Points& points);

    Points _points{};
};

} // namespace nimbrel
