#pragma once

#include "engine/base/Geometry.h"

#include <span>
#include <vector>

namespace nimbrel {

/// Whether the polygon runs clockwise; one without area counts as such.
bool isClockwise(std::span<const engine::Vec2> polygon);
/// Cuts a counter-clockwise polygon into triangles, three points each, by clipping ears.
std::vector<engine::Vec2> triangulate(std::vector<engine::Vec2> polygon);

} // namespace nimbrel
