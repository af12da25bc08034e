#pragma once

#include <stdexcept>
#include <string>
#include <vector>

namespace nimbrel {

/// Abandons the read of a damaged scene file. The top-level read catches it and logs it.
class SceneError : public std::runtime_error {
public:
    SceneError(const std::string& text, std::vector<std::string> files)
        : std::runtime_error(text), files(std::move(files)) {}

    /// The damaged one, the one that embeds it, and so on.
    const std::vector<std::string> files;
};

} // namespace nimbrel
