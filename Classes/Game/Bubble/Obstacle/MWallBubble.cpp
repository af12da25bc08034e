/*
 * Handles shots that meet a wall bubble. The bend itself is worked out by reflectOffWall from the
 * bubble's id and the current aim bounds. isCollisionValid looks the id up in kContinuations,
 * whose steps lead to the neighbouring cells of the same run.
 */
#include "Classes/Game/Bubble/Obstacle/MWallBubble.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Bubble/Obstacle/WallReflection.h"
#include "Classes/Game/GameUI/Shooter/AimBounds.h"
#include "engine/action/Actions.h"

using namespace engine;
using namespace BubbleId;

namespace {

struct Continuation {
    int id;
    Vec2 step;
};

/// The inner cell of a run continues both ways, its two end cells one way each.
constexpr Continuation kContinuations[] = {
    {LevelWall, MMapDirection::Left},
    {LevelWall, MMapDirection::Right},
    {LevelWallLeft, MMapDirection::Right},
    {LevelWallRight, MMapDirection::Left},
    {RisingWall, MMapDirection::TopRight},
    {RisingWall, MMapDirection::BottomLeft},
    {RisingWallTop, MMapDirection::BottomLeft},
    {RisingWallBottom, MMapDirection::TopRight},
    {FallingWall, MMapDirection::TopLeft},
    {FallingWall, MMapDirection::BottomRight},
    {FallingWallTop, MMapDirection::BottomRight},
    {FallingWallBottom, MMapDirection::TopLeft},
};

} // namespace

MWallBubble* MWallBubble::create(int id) {
    return engine::create<MWallBubble>(id);
}

bool MWallBubble::init(int id) {
    // Static storage lets the kind outlive this call, like the kinds that other bubbles keep at
    // namespace level.
    static constexpr BubbleKind kind{.joins = Joins::Never};
    return initWithKind(id, kind);
}

bool MWallBubble::changeLineForType(int side, const Vec2& start, Vec2& end, float& slope) {
    return reflectOffWall(getID(), side, AimBounds::current(), start, end, slope);
}

bool MWallBubble::isCollisionValid(const Vec2& cell) {
    const MBubble* other = MBubbleMng::getInstance()->getBubbleWithGrid(cell);
    // An empty cell, or one with a bubble that is no wall, passes at once; the table matters only
    // between two walls.
    if (!other || !isWallBubble(other->getID()))
        return true;
    // For LevelWallLeft only the wall to its right is refused. The other wall's own id isn't
    // compared, so a wall of any direction in that cell counts as the continuation.
    return std::ranges::none_of(kContinuations, [&](const Continuation& run) {
        return run.id == getID() && MMap::GridWithDirection(gridLocation(), run.step) == cell;
    });
}

void MWallBubble::playCollisionAnim() {
    // Shrinks to 0.85 in two thirtieths of a second and returns in four, 0.2 seconds in all.
    runAction(act::sequence({act::scaleTo(2.0f / 30, 0.85f), act::scaleTo(4.0f / 30, 1)}));
}
