#include "Classes/Game/Bubble/Obstacle/WallReflection.h"

#include "Classes/Game/Bubble/BubbleId.h"
#include "Classes/Game/GameUI/Shooter/AimBounds.h"
#include "Classes/Tool/CoreFunc.h"

using namespace engine;

namespace {

enum class Heading { Up, Down, Left, Right };

/// Where the shot leaves to, and by how many degrees its slope is turned before it is mirrored.
struct Bounce {
    Heading heading;
    float turnWhenRising = 0;
    float turnWhenFalling = 0;
};

/// By the side of entry: top left, top right, left, right, bottom left, bottom right.
using BouncesBySide = std::array<Bounce, 6>;

using enum Heading;
constexpr BouncesBySide kLevelRun = {{{Up}, {Up}, {Left}, {Right}, {Down}, {Down}}};
constexpr BouncesBySide kRisingRun = {{{Left, 30, 60}, {Up}, {Left, 30, 60}, {Right, 60, 60}, {Down}, {Right, 60, 60}}};
constexpr BouncesBySide kFallingRun = {
    {{Up}, {Right, -60, -60}, {Left, -60, -30}, {Right, -60, -60}, {Left, -60, -30}, {Down}}};

const BouncesBySide* bouncesOf(int id) {
    using namespace BubbleId;
    if (isBetween(id, LevelWall, LevelWallRight))
        return &kLevelRun;
    if (isBetween(id, RisingWall, RisingWallBottom))
        return &kRisingRun;
    return isBetween(id, FallingWall, FallingWallBottom) ? &kFallingRun : nullptr;
}

/// Toward the side wall that the slope leads to, cut at the top row or the launch line.
Vec2 leaveVertically(bool up, const AimBounds& bounds, const Vec2& start, float slope) {
    const float wallX = (slope > 0) == up ? bounds.right : bounds.left;
    const float rise = (wallX - start.x) * slope;
    const float room = up ? bounds.top - start.y : start.y - bounds.bottom;
    if (std::abs(rise) <= room)
        return {wallX, start.y + rise};
    const float endY = up ? bounds.top : bounds.bottom;
    return {start.x + (endY - start.y) / slope, endY};
}

/// Toward the top row or the launch line, cut at the side wall.
Vec2 leaveSideways(bool right, const AimBounds& bounds, const Vec2& start, float slope) {
    const float endY = (slope > 0) == right ? bounds.top : bounds.bottom;
    const float run = (endY - start.y) / slope;
    const float room = std::trunc(right ? bounds.right - start.x : start.x - bounds.left);
    if (std::abs(run) <= room)
        return {start.x + run, endY};
    return right ? Vec2(bounds.right, start.y + room * slope) : Vec2(bounds.left, start.y - room * slope);
}

} // namespace

bool reflectOffWall(int id, int side, const AimBounds& bounds, const Vec2& start, Vec2& end, float& slope) {
    const BouncesBySide* bounces = bouncesOf(id);
    if (!bounces || side < 0 || side >= std::ssize(*bounces))
        return false;

    const Bounce& bounce = (*bounces)[side];
    // A level shot takes the smaller turn on either run.
    const bool rising = slope > 0 || (slope == 0 && bounces == &kRisingRun);
    const float turn = rising ? bounce.turnWhenRising : bounce.turnWhenFalling;
    slope = -(turn == 0 ? slope : CoreFunc::RotateKForAngle(slope, turn));
    if (slope == 0)
        return true;

    end = bounce.heading == Up || bounce.heading == Down ? leaveVertically(bounce.heading == Up, bounds, start, slope)
                                                         : leaveSideways(bounce.heading == Right, bounds, start, slope);
    return true;
}
