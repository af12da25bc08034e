#pragma once

#include <functional>

namespace engine {
class Node;
}

/// The clouds behind which the game changes what is on stage. They keep every touch from it until they have gone.
namespace clouds {

/// They close over the scene. Then `covered` makes the change and hands them on to `open`.
void close(engine::Node* scene, int z, std::function<void(engine::Node* closed)> covered);
/// They open over the scene that is about to be shown, else the running one. `gone` runs once they have left.
void open(engine::Node* closed, int z, std::function<void()> gone = {});

} // namespace clouds
