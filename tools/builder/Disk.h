#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace tools {

using Path = std::filesystem::path;

std::optional<std::string> readFile(const Path& path);

/// Makes the folders, and puts the file in place only when it is whole. Throws when it cannot.
void writeFile(const Path& path, std::string_view bytes);

} // namespace tools
