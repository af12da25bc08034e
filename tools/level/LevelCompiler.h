#pragma once

#include "tools/source/SourceFile.h"

#include <map>

namespace tools {

/// The text that a level file holds for one level, from its grid (see assets/README.md). Throws SourceError.
std::string compileLevel(std::string_view source);

/// The content of "level1.txt", "level2.txt", ..., "levelType.txt" and "GuideLevel.plist" by name, for all the levels
/// of the sources.
std::map<std::string, std::string> compileLevels(const std::vector<SourceFile>& sources);

} // namespace tools
