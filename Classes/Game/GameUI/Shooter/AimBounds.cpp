/*
 * Works out the limits of a shot afresh from the board's geometry and the launch point.
 */
#include "Classes/Game/GameUI/Shooter/AimBounds.h"

#include "Classes/Game/Bubble/MMap.h"
#include "Classes/Game/Controller/GameCenterController.h"

AimBounds AimBounds::current() {
    const float boardWidth = MMap::TileSize.width * MMap::MapSize.width;
    // The point tests compare truncated coordinates for equality, so a fractional bound would
    // never match.
    return {.left = std::trunc(MMap::BaseLocation.x + MMap::GAME_BUBBLE_RADIUS),
            .right = std::trunc(MMap::BaseLocation.x + boardWidth - MMap::GAME_BUBBLE_RADIUS),
            .bottom = std::trunc(GameCenterController::Origin.y),
            .top = std::trunc(MMap::Grid2ScreenLocation(MMap::Index2Grid(0)).y)};
}
