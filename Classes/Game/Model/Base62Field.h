#pragma once

#include <string>
#include <string_view>

/// A number at a fixed place of a level text or a save, in base 62.
struct Base62Field {
    size_t position = 0;
    size_t width = 1;

    size_t end() const { return position + width; }
    /// What is missing or no digit reads as 0; a value beyond an int as the largest one.
    int read(std::string_view text) const;
    /// Holds the value to what fits, and lengthens a short text with zeros.
    void write(std::string& text, int value) const;
};
