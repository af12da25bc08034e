#include "Classes/Game/Bubble/Obstacle/MWallBubble.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Bubble/Obstacle/WallReflection.h"
#include "Classes/Game/GameUI/Shooter/AimBounds.h"
#include "engine/action/Actions.h"

using namespace engine;

namespace {

struct Continuation {
    int id;
    Vec2 step;
};

/// The inner cell of a run continues both ways, its two end cells one way each.
constexpr Continuation kContinuations[] = {
    {141, MMapDirection::Left},        {141, MMapDirection::Right},       {142, MMapDirection::Right},
    {143, MMapDirection::Left},        {154, MMapDirection::TopRight},    {154, MMapDirection::BottomLeft},
    {155, MMapDirection::BottomLeft},  {156, MMapDirection::TopRight},    {157, MMapDirection::TopLeft},
    {157, MMapDirection::BottomRight}, {158, MMapDirection::BottomRight}, {159, MMapDirection::TopLeft},
};

} // namespace

MWallBubble* MWallBubble::create(int id) {
    return engine::create<MWallBubble>(id);
}

bool MWallBubble::init(int id) {
    static constexpr BubbleKind kind{.joins = Joins::Never};
    return initWithKind(id, kind);
}

bool MWallBubble::changeLineForType(int side, const Vec2& start, Vec2& end, float& slope) {
    return reflectOffWall(getID(), side, AimBounds::current(), start, end, slope);
}

bool MWallBubble::isCollisionValid(const Vec2& cell) {
    const MBubble* other = MBubbleMng::getInstance()->getBubbleWithGrid(cell);
    if (!other || !isWallBubble(other->getID()))
        return true;
    return std::ranges::none_of(kContinuations, [&](const Continuation& run) {
        return run.id == getID() && MMap::GridWithDirection(gridLocation(), run.step) == cell;
    });
}

void MWallBubble::playCollisionAnim() {
    runAction(act::sequence({act::scaleTo(2.0f / 30, 0.85f), act::scaleTo(4.0f / 30, 1)}));
}
