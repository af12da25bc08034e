#pragma once

#include <stdexcept>
#include <string>
#include <vector>

namespace nimbrel {

/// Abandons the read of a scene file. The top-level read catches it and logs it.
class SceneError : public std::runtime_error {
public:
    SceneError(const std::string& text, std::vector<std::string> files, bool isDamage)
        : std::runtime_error(text), files(std::move(files)), isDamage(isDamage) {}

    /// The faulty one, the one that embeds it, and so on.
    const std::vector<std::string> files;
    /// Else only this reader cannot make what the file holds.
    const bool isDamage;
};

} // namespace nimbrel
