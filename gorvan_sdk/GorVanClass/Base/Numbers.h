#pragma once

#include <cmath>
#include <concepts>
#include <limits>

namespace gorvan {

/// Toward zero, like a cast, but defined for everything that a file or a peer may send: held within the type's range,
/// and 0 for what is not a number.
template <std::signed_integral Int = int>
Int truncated(double value) {
    using Limits = std::numeric_limits<Int>;
    if (value >= static_cast<double>(Limits::max()))
        return Limits::max();
    if (value <= static_cast<double>(Limits::min()))
        return Limits::min();
    return std::isnan(value) ? 0 : static_cast<Int>(value);
}

/// Stops at the type's limits, where a counter that was read from a damaged record may already stand.
inline void increase(int& counter, double amount) {
    counter = truncated(counter + amount);
}

} // namespace gorvan
