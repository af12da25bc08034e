#pragma once

#include "tools/source/SourceError.h"
#include "tools/source/Words.h"

#include <map>

namespace tools {

/// The characters that the game may show, each with the first place that uses it.
struct Characters {
    std::map<char32_t, Location> firstUses;

    void note(std::string_view text, const Location& where) {
        for (const char32_t character : located(where, [&] { return decodeUtf8(text); })) {
            if (character >= U' ')
                firstUses.try_emplace(character, where);
        }
    }
};

} // namespace tools
