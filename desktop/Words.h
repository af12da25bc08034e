#pragma once

#include <charconv>
#include <cmath>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>

/// Reading the words of a command line or a script line.
namespace desktop {

using Words = std::span<const std::string>;

/// The finite number that the whole word is; it may begin with "+".
template <class T>
std::optional<T> tryNumber(std::string_view word) {
    word.remove_prefix(word.starts_with('+'));
    T number{};
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    const bool isWhole = error == std::errc() && end == word.data() + word.size();
    return isWhole && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

template <class T>
T toNumber(const std::string& word) {
    if (const auto number = tryNumber<T>(word))
        return *number;
    throw std::invalid_argument('"' + word + "\" is not a " + (std::is_integral_v<T> ? "whole number" : "number"));
}

} // namespace desktop
