#pragma once

#include "engine/base/Geometry.h"

#include <vector>

/// One blast among the several of a combined bubble. Times count from the moment the bubble goes off.
struct BlastStage {
    enum class Shape { Fire, Bomb, Snake, Flash };

    Shape shape;
    /// May lie outside the board, where only its effect shows.
    engine::Vec2 cell;
    float time;
    float effectTime;
    /// Whether it belongs to the bubble itself and not to the waves that spread from it.
    bool isCore = false;
};

/// The stages of the combined kind of that id when it goes off in the cell, in the order in which they take bubbles.
std::vector<BlastStage> planCombinedBlast(int id, engine::Vec2 cell);
