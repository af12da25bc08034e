#pragma once

#include "engine/base/Geometry.h"
#include "nimbrel/schema/Codes.h"

namespace nimbrel {

/// The single code with which older files say what a position is measured from.
enum class PositionType { BottomLeft, TopLeft, TopRight, BottomRight, Percent, ResolutionScaled };

/// `scale` applies to the scaled units. An unknown unit gives 0; an unknown corner is the bottom left.
engine::Vec2 getAbsolutePosition(float scale, engine::Vec2 point, PositionReferenceCorner corner, PositionUnit xUnit,
                                 PositionUnit yUnit, engine::Size container);
engine::Vec2 getAbsolutePosition(engine::Vec2 point, PositionType type, engine::Size container);
engine::Size getAbsoluteSize(float scale, engine::Size size, SizeUnit widthUnit, SizeUnit heightUnit,
                             engine::Size container);

} // namespace nimbrel
