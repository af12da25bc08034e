/*
 * Converts stored coordinates and sizes into points inside a container. Each axis is first
 * resolved by its unit, and positions are then mirrored from their reference corner to the bottom
 * left.
 */
#include "nimbrel/reader/Placement.h"

#include "nimbrel/reader/KIVReader.h"

using namespace engine;

namespace nimbrel {
namespace {

// With a resolution scale of 2, a container of 200 and a value of 10, Points gives 20, Percent 20
// and InsetPoints 180. Percentages skip the resolution scale because the container already sets
// their size.
float resolve(float value, SizeUnit unit, float scale, float container) {
    const float points = value * KIVReader::getResolutionScale();
    switch (unit) {
    case SizeUnit::Points: return points;
    case SizeUnit::ScaledPoints: return points * scale;
    case SizeUnit::Percent: return value * container / 100;
    case SizeUnit::InsetPoints: return container - points;
    case SizeUnit::InsetScaledPoints: return container - points * scale;
    }
    return 0;
}

// Positions know the first three units of sizes.
float resolve(float value, PositionUnit unit, float scale, float container) {
    // The cast needs Points, ScaledPoints and Percent to have the same numbers in both
    // enumerations.
    return unit <= PositionUnit::Percent ? resolve(value, static_cast<SizeUnit>(unit), scale, container) : 0;
}

Vec2 fromCorner(Vec2 point, PositionReferenceCorner corner, Size container) {
    using enum PositionReferenceCorner;
    // In a container of 100 by 50, the point (10, 5) from TopRight becomes (90, 45).
    return {corner == TopRight || corner == BottomRight ? container.width - point.x : point.x,
            corner == TopRight || corner == TopLeft ? container.height - point.y : point.y};
}

} // namespace

Vec2 getAbsolutePosition(float scale, Vec2 point, PositionReferenceCorner corner, PositionUnit xUnit,
                         PositionUnit yUnit, Size container) {
    const Vec2 offset{resolve(point.x, xUnit, scale, container.width),
                      resolve(point.y, yUnit, scale, container.height)};
    return fromCorner(offset, corner, container);
}

Vec2 getAbsolutePosition(Vec2 point, PositionType type, Size container) {
    switch (type) {
    case PositionType::BottomLeft:
    case PositionType::TopLeft:
    case PositionType::TopRight:
    // Needs the four corners numbered alike in both enumerations. These points are not multiplied
    // by the resolution scale.
    case PositionType::BottomRight: return fromCorner(point, static_cast<PositionReferenceCorner>(type), container);
    case PositionType::Percent:
        // Drops the fraction: 33 percent of 101 is 33.33 and gives 33.
        return {std::trunc(container.width * point.x / 100), std::trunc(container.height * point.y / 100)};
    case PositionType::ResolutionScaled: return point * KIVReader::getResolutionScale();
    }
    return {};
}

Size getAbsoluteSize(float scale, Size size, SizeUnit widthUnit, SizeUnit heightUnit, Size container) {
    return {resolve(size.width, widthUnit, scale, container.width),
            resolve(size.height, heightUnit, scale, container.height)};
}

} // namespace nimbrel
