#pragma once

#include "engine/base/Geometry.h"

namespace engine {
class Node;
}

class CreateBubbleItem;

/// The numbers that rise from bursts. A blast asks for dozens in one frame and each carries a timeline for every
/// colour, so a stock of them is read ahead and used again.
namespace scorePopUps {

void fillStock();
/// Shows the score on the host after the delay. Null without a host, and when the scene file lacks the colour.
CreateBubbleItem* show(engine::Node* host, engine::Vec2 position, int score, int color, float delay);
/// For a host that covers the stage: moves the number off the edges and off the other numbers. The pop-up stays put.
void makeReadable(CreateBubbleItem& popUp);

} // namespace scorePopUps
