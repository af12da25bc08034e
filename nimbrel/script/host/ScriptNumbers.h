#pragma once

#include <string>

/// Scripts keep their values as texts; these are the ways there and back.
namespace nimbrel {

/// The number that the text begins with; 0 without one, or when it is out of range.
float stringToFloat(const std::string& text);
/// With six decimals.
std::string floatToString(float number);
/// Cut, not rounded, to so many decimals, and filled up with zeros.
std::string floatFormat(float number, int decimals);

} // namespace nimbrel
