#pragma once

#include "Classes/Game/Bubble/BubbleNode.h"

#include <vector>

class MBubble;

/// The nearest free cells that can be reached from a bubble through other bubbles, within so many rings. A cell is
/// listed once for each bubble that touches it. `overhang` admits the cell by which even rows jut out on the right.
std::vector<BubbleNode> findFreeCells(MBubble* origin, int rings, bool overhang);
