#pragma once

#include "tools/builder/Build.h"
#include "tools/builder/text/Characters.h"

namespace tools {

/// Copies the font styles, and cuts the faces from installed fonts to the characters in use.
void buildFonts(Build& build, const Characters& characters);

} // namespace tools
