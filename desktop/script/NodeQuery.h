#pragma once

#include "engine/base/Geometry.h"

#include <iosfwd>
#include <optional>
#include <string>
#include <vector>

namespace engine {
class Node;
}

/// How scripts speak of the nodes on stage.
namespace desktop {

/// The shown nodes of the running scene that a query means, the topmost first. A query is a node's name, its class or
/// its text; "Dialog/btnClose" looks below another node; "Cell[2]" is the second one in the order of the tree.
std::vector<engine::Node*> findShown(const std::string& query);

/// What a label, a button or an edit box says.
std::optional<std::string> textOf(const engine::Node& node);
/// The middle of the content in world points.
engine::Vec2 middleOf(const engine::Node& node);

/// One line a node: name, class, text, middle, size. Of a hidden node only its own line.
void printTree(std::ostream& out, const engine::Node& node, int depth = 0);

} // namespace desktop
