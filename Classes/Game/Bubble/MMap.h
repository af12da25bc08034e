#pragma once

#include "Classes/Game/Bubble/MMapDirection.h"

/// The geometry of the hexagonal board. A cell is (column, row) with row 0, the ceiling, on top; even rows are shifted
/// right by half a tile. A location is a point of the board, a screen location the same point after scrolling.
class MMap {
public:
    static constexpr int kColumns = 11;
    static constexpr int kRows = 1000;
    static constexpr int kNoIndex = -1;
    static constexpr engine::Vec2 kNoCell{-1, -1};

    static constexpr engine::Size TileSize{58, 50};
    static constexpr engine::Size MapSize{kColumns, kRows};
    static constexpr engine::Vec2 BaseLocation{0.9f, -TileSize.height* kRows};
    static constexpr float GAME_BUBBLE_RADIUS = 29;

    static engine::Vec2 Index2Grid(int index);
    /// Negative for a cell beside or above the board.
    static int Grid2Index(engine::Vec2 cell);
    static engine::Vec2 GridWithDirection(engine::Vec2 cell, engine::Vec2 step);
    static int IndexWithDirection(int index, engine::Vec2 step);

    /// The indexes around a cell of the board in direction order; negative where there is no cell.
    static constexpr std::array<int, MMapDirection::Count> NeighborIndexes(int index) {
        const int row = index / kColumns;
        const int column = index % kColumns;
        const int slantLeft = column - row % 2;
        const bool hasLeft = slantLeft >= 0;
        const bool hasRight = slantLeft + 1 < kColumns;
        const int above = (row - 1) * kColumns + slantLeft;
        const int below = (row + 1) * kColumns + slantLeft;
        return {hasLeft ? above : kNoIndex,        hasRight ? above + 1 : kNoIndex,
                column > 0 ? index - 1 : kNoIndex, column + 1 < kColumns ? index + 1 : kNoIndex,
                hasLeft ? below : kNoIndex,        hasRight ? below + 1 : kNoIndex};
    }

    static engine::Vec2 Grid2Location(engine::Vec2 cell);
    static engine::Vec2 Grid2ScreenLocation(engine::Vec2 cell);
    /// `kNoCell` outside the board.
    static engine::Vec2 Location2Grid(engine::Vec2 location);
    static engine::Vec2 ScreenLocation2Grid(engine::Vec2 screenLocation);
    /// As `ScreenLocation2Grid`, but the cell may lie outside the board.
    static engine::Vec2 ScreenLocation2Grid2(engine::Vec2 screenLocation);

    /// True for the rows that are not shifted.
    static constexpr bool IsNotBubbleOffsetForY(int row) { return row % 2 != 0; }

    /// The point turned clockwise about the centre.
    static engine::Vec2 ScreenLocationRotation(engine::Vec2 point, engine::Vec2 center, float degrees);
};
