#pragma once

#include "tools/builder/Build.h"
#include "tools/builder/text/Characters.h"

namespace tools {

/// Checks and writes the trees of the scenes' scripts.
void buildTrees(Build& build, Characters& characters);

} // namespace tools
