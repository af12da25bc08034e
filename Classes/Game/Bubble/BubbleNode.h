#pragma once

#include "engine/base/Geometry.h"

/// A cell in whole numbers, for lists of candidate cells.
struct BubbleNode {
    int column = 0;
    int row = 0;

    static BubbleNode create(int column, int row) { return {column, row}; }
    engine::Vec2 getPoint() const { return {static_cast<float>(column), static_cast<float>(row)}; }
};
