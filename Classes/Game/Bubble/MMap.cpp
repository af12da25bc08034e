/*
 * Converts between cell indexes, cells and points of the board. Rows count down from the ceiling
 * while y grows upwards, hence the subtractions from `kRows`. Screen variants add or remove the
 * current scroll offset, so their results hold only until the board scrolls.
 */
#include "Classes/Game/Bubble/MMap.h"

#include "Classes/Game/Bubble/MBubbleMng.h"

using namespace engine;

namespace {

/// Recorded shots were aimed with this value.
constexpr double kPi = 3.1415926;

float shiftOf(int row) {
    return MMap::IsNotBubbleOffsetForY(row) ? 0 : MMap::TileSize.width / 2;
}

Vec2 scrollOffset() {
    return {0, MBubbleMng::getInstance()->getCurrentOffset()};
}

/// Truncates towards zero, so that a point just left of the board still belongs to its first column.
Vec2 cellAt(Vec2 location) {
    // The ceiling lies at y = 0: for y = -30 the quotient is 999.4, cut to 999, which gives row 0.
    const float row = MMap::kRows - std::trunc((location.y - MMap::BaseLocation.y) / MMap::TileSize.height) - 1;
    const float shift = std::fmod(row, 2.0f) == 0 ? shiftOf(0) : 0;
    // Adding zero turns the negative zero that truncating -0.3 yields into a plain one.
    return {std::trunc((location.x - MMap::BaseLocation.x - shift) / MMap::TileSize.width) + 0.0f, row};
}

} // namespace

Vec2 MMap::Index2Grid(int index) {
    return {index % kColumns, index / kColumns};
}

// Only the column is checked, so a row above the board gives some negative index: (3, -1) becomes
// -8.
int MMap::Grid2Index(Vec2 cell) {
    return cell.x >= 0 && cell.x < kColumns ? static_cast<int>(cell.y * kColumns + cell.x) : kNoIndex;
}

Vec2 MMap::GridWithDirection(Vec2 cell, Vec2 step) {
    Vec2 neighbor = cell + step;
    // A step that lands on an even row moves one column back: `TopLeft` from (5, 1) leads to (4,
    // 0), but from (5, 2) to (5, 1).
    if (step.y != 0)
        neighbor.x -= static_cast<float>((static_cast<int>(neighbor.y) + 1) % 2);
    return neighbor;
}

int MMap::IndexWithDirection(int index, Vec2 step) {
    const Vec2 neighbor = GridWithDirection(Index2Grid(index), step);
    return neighbor.y < 0 ? kNoIndex : Grid2Index(neighbor);
}

Vec2 MMap::Grid2Location(Vec2 cell) {
    // The halves lead to the centre of the tile: cell (0, 0) lies at (58.9, -25).
    return {BaseLocation.x + shiftOf(static_cast<int>(cell.y)) + (cell.x + 0.5) * TileSize.width,
            BaseLocation.y + (kRows - cell.y - 0.5) * TileSize.height};
}

Vec2 MMap::Grid2ScreenLocation(Vec2 cell) {
    return Grid2Location(cell) + scrollOffset();
}

Vec2 MMap::Location2Grid(Vec2 location) {
    const Vec2 cell = cellAt(location);
    return cell.x >= 0 && cell.x < kColumns && cell.y >= 0 && cell.y < kRows ? cell : kNoCell;
}

Vec2 MMap::ScreenLocation2Grid(Vec2 screenLocation) {
    return Location2Grid(screenLocation - scrollOffset());
}

Vec2 MMap::ScreenLocation2Grid2(Vec2 screenLocation) {
    return cellAt(screenLocation - scrollOffset());
}

Vec2 MMap::ScreenLocationRotation(Vec2 point, Vec2 center, float degrees) {
    return center + (point - center).rotated(static_cast<float>(-degrees * kPi / 180));
}
