#pragma once

#include <type_traits>

namespace support {

/// Calls each function once, with zero or empty arguments.
template <class... Functions>
void callEach(Functions... functions) {
    const auto call = []<class R, class... Args>(R (*function)(Args...)) { function(std::decay_t<Args>{}...); };
    (call(functions), ...);
}

} // namespace support
