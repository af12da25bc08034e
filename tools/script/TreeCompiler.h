#pragma once

#include "tools/source/Element.h"

namespace tools {

/// The text of the tree file for an expanded `<tree>` (see assets/README.md). Throws SourceError for all that the game
/// would refuse.
std::string compileTree(Element tree);

/// Where the game looks for the tree of that name.
std::string treeFileOf(const std::string& name);

} // namespace tools
