#pragma once

#include <memory>

namespace tools {

template <auto release>
struct Releaser {
    void operator()(auto* object) const { release(object); }
};

/// An object of a C library, with the function that lets go of it.
template <typename T, auto release>
using Owned = std::unique_ptr<T, Releaser<release>>;

} // namespace tools
