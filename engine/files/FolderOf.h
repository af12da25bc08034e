#pragma once

#include <string>

namespace engine {

/// A name up to and including its last "/"; empty without one.
inline std::string folderOf(const std::string& name) {
    return name.substr(0, name.rfind('/') + 1);
}

} // namespace engine
