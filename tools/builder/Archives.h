#pragma once

#include "tools/builder/Build.h"

namespace tools {

/// Moves what the other steps have made into the zip archives that "archives/" lists.
void buildArchives(Build& build);

} // namespace tools
