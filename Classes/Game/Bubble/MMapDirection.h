#pragma once

#include "engine/base/Geometry.h"

#include <array>

/// The six steps from a cell to its neighbours, before `MMap` corrects them for the shift of even rows.
class MMapDirection {
public:
    static constexpr engine::Vec2 TopLeft{0, -1};
    static constexpr engine::Vec2 TopRight{1, -1};
    static constexpr engine::Vec2 Left{-1, 0};
    static constexpr engine::Vec2 Right{1, 0};
    static constexpr engine::Vec2 BottomLeft{0, 1};
    static constexpr engine::Vec2 BottomRight{1, 1};

    static constexpr int Count = 6;
    /// In the order in which every search meets them; results depend on it.
    static constexpr std::array<engine::Vec2, Count> kAll{TopLeft, TopRight, Left, Right, BottomLeft, BottomRight};

    static constexpr engine::Vec2 At(int direction) {
        return direction >= 0 && direction < Count ? kAll[direction] : engine::Vec2{0, 0};
    }
};
