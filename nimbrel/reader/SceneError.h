#pragma once

#include <stdexcept>

namespace nimbrel {

/// Abandons the read of a damaged scene file. The top-level read catches it, logs it and yields no node.
class SceneError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

} // namespace nimbrel
