#pragma once

#include <fast_float/fast_float.h>

#include <cctype>
#include <charconv>
#include <cmath>
#include <string_view>
#include <type_traits>

namespace engine {

/// `std::from_chars`, which a phone's standard library has for whole numbers alone.
template <class Number>
std::from_chars_result readNumber(std::string_view text, Number& number) {
    const char* const end = text.data() + text.size();
    if constexpr (std::is_integral_v<Number>) {
        return std::from_chars(text.data(), end, number);
    } else {
        Number read{};
        const auto [stop, error] = fast_float::from_chars(text.data(), end, read);
        if (error != std::errc())
            return {stop, error};
        // A number too large comes as infinity, which only "inf" may be.
        if (std::isinf(read) && !std::isalpha(stop[-1]))
            return {stop, std::errc::result_out_of_range};
        number = read;
        return {stop, error};
    }
}

} // namespace engine
