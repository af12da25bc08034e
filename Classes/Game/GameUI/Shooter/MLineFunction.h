#pragma once

#include "engine/base/Geometry.h"

/// Steps points along a line, one bubble radius at a time.
class MLineFunction {
public:
    /// The stepping does not depend on the size of the design; the level session names it all the same.
    static void makeInstance(int width, int height);
    static MLineFunction* getInstance();

    /// One radius from `from` toward `to`, or `to` itself when it is that near.
    static engine::Vec2 goAStep(const engine::Vec2& from, const engine::Vec2& to);
    static engine::Vec2 backAStep(const engine::Vec2& from, const engine::Vec2& to) { return goAStep(from, to); }

private:
    int _width = 0;
    int _height = 0;
};
