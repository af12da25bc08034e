#pragma once

#include <cstdarg>
#include <string>

namespace engine {

/// printf into a string.
[[gnu::format(printf, 1, 2)]] std::string format(const char* pattern, ...);
[[gnu::format(printf, 1, 0)]] std::string formatList(const char* pattern, va_list arguments);

} // namespace engine
