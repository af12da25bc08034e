#pragma once

#include <string>
#include <string_view>

namespace gorvan {

/// The start of a text: at most that many bytes, and no part of a character.
inline std::string firstBytes(std::string_view text, std::size_t limit) {
    const auto continuesCharacter = [](char byte) { return (byte & 0xC0) == 0x80; };
    while (limit > 0 && limit < text.size() && continuesCharacter(text[limit]))
        --limit;
    return std::string(text.substr(0, limit));
}

} // namespace gorvan
