#pragma once

#include "tools/builder/Build.h"

namespace tools {

/// Synthesises all effects and music.
void buildSounds(Build& build);

} // namespace tools
