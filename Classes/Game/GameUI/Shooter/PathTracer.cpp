/*
 * Follows a shot from the field's origin along straight segments until it rests at a bubble, meets
 * the bottom bound or uses up its searches. trace alternates two steps: headForNextBound puts the
 * target on the bound that the line meets next, and findCollisionBubble walks there while probing
 * the grid. After a Bound stop the slope is mirrored for the next round, whereas a Bend keeps the
 * target and slope that the wall bubble gave. Path points stay in screen coordinates, and toBoard
 * converts them for grid lookups and distances. landingCell then picks a cell from the finished
 * path.
 */
#include "Classes/Game/GameUI/Shooter/PathTracer.h"

#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/Bubble/MMap.h"
#include "Classes/Game/Bubble/Obstacle/WallReflection.h"
#include "Classes/Game/GameUI/Shooter/MLineFunction.h"

using namespace engine;

namespace {

/// The shot is far thinner than a bubble, a tenth of a tile, so that it slips through narrow gaps.
constexpr float kProbeShare = 0.05f;

bool isOnGrid(const Vec2& cell) {
    return cell.x >= 0 && cell.x < MMap::kColumns && cell.y >= 0 && cell.y < MMap::kRows;
}

// Gives the index of the side of `from` on which `neighbour` lies; the same cell or one further
// away has none.
std::optional<int> directionTo(const Vec2& from, const Vec2& neighbour) {
    for (int direction = 0; direction < MMapDirection::Count; ++direction) {
        if (MMap::GridWithDirection(from, MMapDirection::At(direction)) == neighbour)
            return direction;
    }
    return std::nullopt;
}

// Several probes and steps meet the same cell, so repeats are dropped and the order of first
// contact is kept.
void addOnce(std::vector<Vec2>& cells, const Vec2& cell) {
    if (std::ranges::find(cells, cell) == cells.end())
        cells.push_back(cell);
}

} // namespace

// The angle is read from the member because the parameter has been moved from; this relies on
// `_field` being declared before `_cos` and `_sin`.
PathTracer::PathTracer(AimField field)
    : _field(std::move(field)), _cos(std::cos(toRadians(_field.angle))), _sin(std::sin(toRadians(_field.angle))) {}

// From (400, 100) to (400, 700) dx becomes 1, so the slope is 600 instead of a division by zero.
PathTracer::Line PathTracer::generateLine(const Vec2& from, const Vec2& to) {
    const float dx = to.x == from.x ? 1 : to.x - from.x;
    const float dy = to.y - from.y;
    const float slope = dy / dx;
    return {.a = dy,
            .b = -dx,
            .c = dx * from.y - dy * from.x,
            .slope = slope,
            .intercept = from.y - slope * from.x,
            .length = std::hypot(dx, dy)};
}

AimPath PathTracer::trace(float slope) const {
    AimPath path;
    path.points.reserve(kMaxSearches + 1);
    path.points.push_back(_field.origin);

    // The first round negates the slope like any bounce, so it is stored negated here to start out
    // as given.
    Course course{.point = _field.origin, .slope = -slope};
    Stop stop = Stop::Bound;
    for (int search = 1;; ++search) {
        if (stop == Stop::Bound) {
            // A level line would never leave its height, and headForNextBound divides by the
            // slope, so the path ends with the points found so far.
            if (course.slope == 0 || !std::isfinite(course.slope))
                return path;
            course.slope = -course.slope;
            headForNextBound(course);
            path.swing = swingOf(course);
        }
        stop = findCollisionBubble(course, path);
        path.points.push_back(course.point);

        // At the search limit the path ends as if at rest; with the origin it then holds
        // kMaxSearches + 1 points, as reserved above.
        if (stop == Stop::Rest || search == kMaxSearches) {
            path.lastSegment = {course.point, course.target};
            return path;
        }
        // Exact comparison works because a target on this bound was given the bound's own value.
        if (course.point.y == _field.bounds.bottom) {
            path.swing = 0;
            return path;
        }
    }
}

void PathTracer::headForNextBound(Course& course) const {
    const AimBounds& bounds = _field.bounds;
    const auto [x, y] = course.point;
    const float slope = course.slope;

    // Cuts the line at whichever comes first, the opposite wall or the top or bottom. With walls
    // at 0 and 640 and the top at 1000, a shot at (0, 400) with slope 0.5 would need a run of
    // 1200, so it ends on the wall at (640, 720); with slope 1 the run is 600 and it ends at (600,
    // 1000).
    if (bounds.isOnSideWall(course.point)) {
        const bool fromLeft = std::trunc(x) == bounds.left;
        const float across = fromLeft ? bounds.right - bounds.left : bounds.left - bounds.right;
        const float endY = (slope > 0) == fromLeft ? bounds.top : bounds.bottom;
        const float run = (endY - y) / slope;
        course.target = std::abs(run) > std::abs(across)
                            ? Vec2(fromLeft ? bounds.right : bounds.left, y + across * slope)
                            : Vec2(x + run, endY);
    } else if (bounds.isOnAnyLine(course.point)) {
        const bool fromTop = std::trunc(y) == bounds.top;
        const float across = fromTop ? bounds.bottom - bounds.top : bounds.top - bounds.bottom;
        const float endX = (slope > 0) == fromTop ? bounds.left : bounds.right;
        const float rise = (endX - x) * slope;
        course.target = std::abs(rise) > std::abs(across)
                            ? Vec2(x + across / slope, fromTop ? bounds.bottom : bounds.top)
                            : Vec2(endX, y + rise);
    }
}

// The angle in degrees between the shot's line and the line to the pivot, measured from the
// horizontal on a side wall and from the vertical elsewhere. With the pivot straight above, an aim
// of (100, 100) gives -45. A zero-length line yields 0 / 0, which counts as no swing.
float PathTracer::swingOf(const Course& course) const {
    const Vec2 aimed = course.target - course.point;
    const Vec2 toPivot = _field.pivot - course.point;
    const float swing = _field.bounds.isOnSideWall(course.point)
                            ? std::atan(aimed.y / aimed.x) - std::atan(toPivot.y / toPivot.x)
                            : std::atan(toPivot.x / toPivot.y) - std::atan(aimed.x / aimed.y);
    return std::isnan(swing) ? 0 : toDegrees(swing);
}

PathTracer::Stop PathTracer::findCollisionBubble(Course& course, AimPath& path) const {
    if (!std::isfinite(course.target.x) || !std::isfinite(course.target.y))
        return Stop::Rest;

    const float dx = MMap::TileSize.width * kProbeShare;
    const float dy = MMap::TileSize.height * kProbeShare;
    const Vec2 entry = course.point;
    // A wall bubble met at the very first step has just bent the path and must not bend it again.
    Vec2 spentWall(0, 0);
    // Most probes fall into the empty cell that the one before them fell into.
    Vec2 emptyCell = MMap::kNoCell;

    for (Vec2 next = entry; course.point != course.target;) {
        // The point moves before it is probed, so the target itself is still checked before the
        // loop ends.
        const Vec2 at = course.point = next;
        next = MLineFunction::goAStep(at, course.target);
        const std::array<Vec2, 5> probes = {
            {{at.x - dx, at.y + dy}, {at.x - dx, at.y - dy}, {at.x + dx, at.y + dy}, {at.x + dx, at.y - dy}, next}};

        for (const Vec2& probe : probes) {
            const Vec2 cell = cellAt(probe);
            if (cell == emptyCell)
                continue;
            const std::optional<int> id = idAt(cell);
            if (!id) {
                // kNoCell is off the grid and so empty as well, which makes it a harmless first
                // value.
                emptyCell = cell;
                continue;
            }
            if (MBubble::isAirBubble(*id)) {
                addOnce(path.airCells, cell);
                continue;
            }
            if (MBubble::isWallBubble(*id)) {
                if (at == entry)
                    spentWall = cell;
                // The side is the one facing the shot's present cell; there is none once the
                // shot's centre is inside the wall bubble's own cell.
                const std::optional<int> side = cell == spentWall ? std::nullopt : directionTo(cell, cellAt(at));
                if (side && reflectOffWall(*id, *side, _field.bounds, at, course.target, course.slope)) {
                    // The bend lies one step back toward the entry, so the next search starts
                    // ahead of the contact.
                    course.point = MLineFunction::backAStep(at, entry);
                    addOnce(path.wallCells, cell);
                    return Stop::Bend;
                }
                // A corner may graze a wall bubble; only the probe ahead stops at one.
                if (&probe != &probes.back())
                    continue;
            }
            // The course stays at the point before `next`, so a bubble met by the probe ahead does
            // not pull the rest point into its cell.
            path.struckCell = cell;
            return Stop::Rest;
        }
    }
    return Stop::Bound;
}

std::optional<Vec2> PathTracer::landingCell(const AimPath& path) const {
    if (path.empty())
        return std::nullopt;
    if (const Vec2 cell = cellAt(path.points.back()); isFree(cell))
        return cell;
    if (!path.struckCell)
        return std::nullopt;

    // Grid2Location gives board positions, so the rest point has to be turned and scrolled before
    // distances are compared. On a tie the earlier direction wins.
    const Vec2 rest = toBoard(path.points.back());
    const auto distanceTo = [&rest](const Vec2& cell) { return MMap::Grid2Location(cell).distance(rest); };
    std::optional<Vec2> nearest;
    for (int direction = 0; direction < MMapDirection::Count; ++direction) {
        const Vec2 cell = MMap::GridWithDirection(*path.struckCell, MMapDirection::At(direction));
        if (isFree(cell) && (!nearest || distanceTo(cell) < distanceTo(*nearest)))
            nearest = cell;
    }
    return nearest;
}

// Rotates about the pivot, then takes off the scroll. At 90 degrees a point 100 to the right of
// the pivot lands 100 above it.
Vec2 PathTracer::toBoard(const Vec2& point) const {
    if (_field.angle == 0)
        return {point.x, point.y - _field.scroll};
    const Vec2 arm = point - _field.pivot;
    return {_field.pivot.x + arm.x * _cos - arm.y * _sin, _field.pivot.y + arm.x * _sin + arm.y * _cos - _field.scroll};
}

Vec2 PathTracer::cellAt(const Vec2& point) const {
    // The grid counts a whole tile to its left as column 0, which only a turned board brings into play.
    const Vec2 location = toBoard(point);
    return location.x < MMap::BaseLocation.x ? MMap::kNoCell : MMap::Location2Grid(location);
}

// Unlike idAt this ignores `valid`: a shot may pass an invalid bubble but cannot stay in its cell.
bool PathTracer::isFree(const Vec2& cell) const {
    if (!isOnGrid(cell))
        return false;
    const auto occupant = _field.occupantAt(cell);
    return !occupant || MBubble::isAirBubble(occupant->id);
}

std::optional<int> PathTracer::idAt(const Vec2& cell) const {
    const auto occupant = isOnGrid(cell) ? _field.occupantAt(cell) : std::nullopt;
    if (!occupant || (_field.passesInvalid && !occupant->valid))
        return std::nullopt;
    return occupant->id;
}
