#pragma once

#include <algorithm>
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

/// Stops at the type's limits, where a count that was read from a damaged record may already stand.
template <class T>
T sumOf(T count, T amount) {
    using Limits = std::numeric_limits<T>;
    T sum = count;
    if constexpr (std::floating_point<T>)
        sum = std::clamp(count + amount, Limits::lowest(), Limits::max());
    else if (__builtin_add_overflow(count, amount, &sum))
        sum = amount < 0 ? Limits::min() : Limits::max();
    return sum;
}

/// The same for a count in memory; answers the new one.
inline int increase(int& counter, double amount = 1) {
    return counter = truncated(counter + amount);
}

} // namespace gorvan
