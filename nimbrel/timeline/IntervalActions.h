#pragma once

#include "engine/action/Action.h"
#include "engine/scene/Node.h"

#include <cmath>
#include <vector>

// The glides that timelines add to the engine's. None has a reverse; on a node of another kind each does nothing.
namespace nimbrel {

/// An interval action that is made from its constructor's arguments. A copy takes its start values anew.
template <class Self>
class CopyableInterval : public engine::IntervalAction {
public:
    using IntervalAction::IntervalAction;

    template <class... Args>
    static Self* create(Args&&... args) {
        return engine::autoreleased<Self>(std::forward<Args>(args)...);
    }

    engine::Action* clone() const override { return create(static_cast<const Self&>(*this)); }
};

inline float interpolate(float from, float to, float t) {
    return t == 1 ? to : std::fma(to - from, t, from);
}

inline engine::Vec2 interpolate(engine::Vec2 from, engine::Vec2 to, float t) {
    return {interpolate(from.x, to.x, t), interpolate(from.y, to.y, t)};
}

/// Turns by the plain difference of the angles: from 350 to 10 is 340 degrees back.
template <float (engine::Node::*Get)() const, void (engine::Node::*Set)(float)>
class AngleTo : public CopyableInterval<AngleTo<Get, Set>> {
public:
    AngleTo(float seconds, float degrees) : CopyableInterval<AngleTo>(seconds), _to(degrees) {}

    void startWithTarget(engine::Node* target) override {
        engine::IntervalAction::startWithTarget(target);
        _from = (target->*Get)();
    }
    void update(float t) override { (this->getTarget()->*Set)(interpolate(_from, _to, t)); }

private:
    float _from = 0;
    float _to;
};

using KIVRotateTo = AngleTo<&engine::Node::getRotation, &engine::Node::setRotation>;
using KIVRotateXTo = AngleTo<&engine::Node::getRotationSkewX, &engine::Node::setRotationSkewX>;
using KIVRotateYTo = AngleTo<&engine::Node::getRotationSkewY, &engine::Node::setRotationSkewY>;

/// Runs through the frames of a frame-action sprite. The index is truncated, so the last one shows only at the end.
class KIVFrameIndexTo : public CopyableInterval<KIVFrameIndexTo> {
public:
    KIVFrameIndexTo(float seconds, int from, int to) : CopyableInterval(seconds), _from(from), _to(to) {}
    void update(float t) override;

private:
    int _from;
    int _to;
};

/// Morphs a polygon. Points for which `to` has no partner stay where they are.
class KIVPolygonVertsAction : public CopyableInterval<KIVPolygonVertsAction> {
public:
    KIVPolygonVertsAction(float seconds, std::vector<engine::Vec2> from, std::vector<engine::Vec2> to)
        : CopyableInterval(seconds), _from(std::move(from)), _to(std::move(to)) {}
    void update(float t) override;

private:
    std::vector<engine::Vec2> _from;
    std::vector<engine::Vec2> _to;
};

} // namespace nimbrel
