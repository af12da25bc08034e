/*
 * Turns script texts into numbers and back; text that holds no usable number becomes 0.
 */
#include "nimbrel/script/host/ScriptNumbers.h"

#include "engine/base/Strings.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>

namespace nimbrel {
namespace {

/// A wild count must not ask for gigabytes of zeros.
constexpr int kMostDecimals = 1000;

} // namespace

float stringToFloat(const std::string& text) {
    errno = 0;
    const float number = std::strtof(text.c_str(), nullptr);
    return errno == ERANGE ? 0 : number;
}

std::string floatToString(float number) {
    return engine::format("%f", number);
}

std::string floatFormat(float number, int decimals) {
    std::string text = floatToString(number);
    if (text.find('.') == std::string::npos)
        text += '.';
    const std::size_t point = text.find('.');
    // For 3.14159 and 2 decimals the point is at 1, so the length becomes 4 and leaves "3.14".
    // With no decimals the point goes too.
    text.resize(decimals > 0 ? point + 1 + std::min(decimals, kMostDecimals) : point, '0');
    return text;
}

} // namespace nimbrel
