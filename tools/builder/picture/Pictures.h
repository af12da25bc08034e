#pragma once

#include "tools/builder/Build.h"

namespace tools {

/// Builds sheets, atlases and single pictures, and gives the names of the sheets' frames. The frames named in
/// `untrimmed` keep their clear borders.
std::set<std::string> buildPictures(Build& build, const std::set<std::string>& untrimmed, bool withDensePictures);

} // namespace tools
