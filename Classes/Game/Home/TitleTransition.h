#pragma once

namespace engine {
class Node;
}

/// The way from the title screen into the game: clouds close, the map takes over, and a new player goes on into level
/// 0, in story mode through the story. The title screen is gone after the first step, so nothing here belongs to it.
void startTitleTransition(engine::Node* scene);
