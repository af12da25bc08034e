#pragma once

#include "engine/base/Geometry.h"

namespace desktop {

/// The largest rectangle of the display's shape in the middle of a window.
engine::Rect letterbox(engine::Size window, engine::Size display);

/// The world point under a place in the window, whose y runs down. In the bars it lies outside the world.
engine::Vec2 toWorld(engine::Vec2 place, engine::Size window, engine::Size world);

} // namespace desktop
