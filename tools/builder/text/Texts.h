#pragma once

#include "tools/builder/Build.h"
#include "tools/builder/text/Characters.h"

namespace tools {

/// Builds the code's text tables and the scenes' localization files, and gives the keys.
std::set<std::string> buildTexts(Build& build, Characters& characters);

} // namespace tools
