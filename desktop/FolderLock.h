#pragma once

#include <string>

namespace desktop {

/// Makes the folder this process's own until it ends, however it ends: two games on one folder would overwrite each
/// other's saves. Throws when another process has it.
void lockDataFolder(const std::string& folder);

} // namespace desktop
