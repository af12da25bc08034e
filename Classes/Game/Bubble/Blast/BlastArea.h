#pragma once

#include "Classes/Game/Bubble/CustomMap.h"
#include "engine/base/Geometry.h"

#include <span>

/// The shapes of blasts. A search takes the unmarked bubbles of its shape round any cell, also one outside the board;
/// it marks them, and tags each with its distance from that cell.
namespace blast {

/// The six cells round the cell, and then that one.
BubbleList findNeighbors(engine::Vec2 cell);
/// The cell and two rings round it. Sleep shields from all but the second ring.
BubbleList findTwoRings(engine::Vec2 cell);
/// The cell's row, first leftwards and then rightwards. This one and the next spare a bubble that is still arriving.
BubbleList findRow(engine::Vec2 cell, bool takesChained);
/// Seven cells zigzagging straight up.
BubbleList findColumn(engine::Vec2 cell);

/// Gives each bubble of a search the time at which the blast reaches it: `base` and the entry of its distance.
BubbleList timed(BubbleList bubbles, std::span<const float> timeByDistance, float base);
/// Sets each bubble off at `time` after its own; answers the latest start, at least `time`.
float setOff(const BubbleList& bubbles, float time);

} // namespace blast
