/*
 * Formats printf-style text into a string by running the pattern twice, first to measure it and
 * then to write it.
 */
#include "engine/base/Strings.h"

#include <algorithm>
#include <cstdio>

namespace engine {

std::string format(const char* pattern, ...) {
    va_list arguments;
    va_start(arguments, pattern);
    std::string text = formatList(pattern, arguments);
    va_end(arguments);
    return text;
}

std::string formatList(const char* pattern, va_list arguments) {
    // Measuring uses up a va_list, so it works on a copy.
    va_list measured;
    va_copy(measured, arguments);
    // A negative result means a formatting error and is taken as length 0.
    std::string text(std::max(0, std::vsnprintf(nullptr, 0, pattern, measured)), '\0');
    va_end(measured);
    std::vsnprintf(text.data(), text.size() + 1, pattern, arguments);
    return text;
}

} // namespace engine
