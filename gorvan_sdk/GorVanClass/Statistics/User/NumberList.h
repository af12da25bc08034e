#pragma once

#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"

#include <array>

/// A fixed number of integers in one text, with commas between them.
namespace gorvan::numberlist {

template <class Numbers = std::initializer_list<int>>
std::string join(const Numbers& numbers, char separator = ',') {
    std::string text;
    for (const int number : numbers) {
        if (!text.empty())
            text += separator;
        text += std::to_string(number);
    }
    return text;
}

/// All 0 when the text holds more or fewer.
template <std::size_t Count>
std::array<int, Count> parse(const std::string& text) {
    std::array<int, Count> numbers{};
    if (const std::vector<std::string> parts = split1(text, ","); parts.size() == Count)
        for (std::size_t index = 0; index < Count; ++index)
            numbers[index] = string2Int(parts[index]);
    return numbers;
}

} // namespace gorvan::numberlist
