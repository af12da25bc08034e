#pragma once

#include "nimbrel/timeline/IntervalActions.h"

namespace nimbrel {

/// Walks a node through points of its parent's space, spending equal time between each two.
class BezierEqualPointsAction : public CopyableInterval<BezierEqualPointsAction> {
public:
    /// With `turn`, the node's x axis faces along the path.
    BezierEqualPointsAction(float seconds, std::vector<engine::Vec2> points, bool turn)
        : CopyableInterval(seconds), _points(std::move(points)), _turn(turn) {}

    void update(float t) override;

private:
    void turnTowards(engine::Vec2 point);

    std::vector<engine::Vec2> _points;
    bool _turn;
};

} // namespace nimbrel
