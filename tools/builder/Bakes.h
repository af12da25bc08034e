#pragma once

#include "tools/builder/Build.h"

namespace tools {

/// Bakes skeletons among the outputs, so it comes after files and pictures. It plays them with the engine, and
/// therefore belongs on the main thread.
void buildBakes(Build& build);

} // namespace tools
