#pragma once

#include "engine/base/Geometry.h"

namespace desktop {

/// The mouse wheel, which a phone lacks: it scrolls the view under the pointer, unless a dialog lies over that.
/// Positive notches go up.
void turnWheel(engine::Vec2 worldPoint, float notches);

} // namespace desktop
