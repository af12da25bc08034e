#pragma once

#include "tests/support/nimbrel/SceneFiles.h"

namespace support {

/// Writes the pictures and embedded files of a scene that holds a node of every kind, and answers its XML. Each node is
/// named after its class and shows something orange at the centre of its parent; the parents form a grid.
std::string prepareEveryKind(SceneFiles& files);

} // namespace support
