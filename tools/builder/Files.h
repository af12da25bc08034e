#pragma once

#include "tools/builder/Build.h"

namespace tools {

/// Copies the folder "files", with the package name filled in, and checks what is JSON or XML.
void copyFiles(Build& build, const std::string& package);

} // namespace tools
