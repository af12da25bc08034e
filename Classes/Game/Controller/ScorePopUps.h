#pragma once

#include "engine/base/Geometry.h"

namespace engine {
class Node;
}

/// The numbers that rise from bursts. A blast asks for dozens in one frame and each carries a timeline for every
/// colour, so a stock of them is read ahead and used again.
namespace scorePopUps {

void fillStock();
/// Shows the score on the host after the delay. Null without a host, and when the scene file lacks the colour.
engine::Node* show(engine::Node* host, engine::Vec2 position, int score, int color, float delay);

} // namespace scorePopUps
