#pragma once

#include "engine/action/Speed.h"

#include <utility>

namespace nimbrel {

/// Runs an action whose start is on the screen already. Other actions spend their first frame on showing their start;
/// this one counts that frame's time, so that a chained or looping sequence does not halt at its seam.
class UnderWay : public engine::Speed {
public:
    using Speed::Speed;

    void step(float dt) override {
        if (std::exchange(_atStart, false))
            Speed::step(0);
        // What was due at the start may have stopped the action.
        if (getTarget() && !isDone())
            Speed::step(dt);
    }

private:
    bool _atStart = true;
};

} // namespace nimbrel
