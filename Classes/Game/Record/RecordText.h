#pragma once

#include "Classes/Tool/CoreFunc.h"

#include <string>
#include <string_view>

/// The largest number that one base-62 digit holds.
inline constexpr int kLargestRecordDigit = 61;

/// Takes base-62 fields of fixed width off the front of a record text.
class RecordReader {
public:
    explicit RecordReader(std::string_view text) : _rest(text) {}

    size_t remaining() const { return _rest.size(); }

    /// The next `width` characters, or as many as are left.
    std::string_view take(size_t width) {
        const std::string_view field = _rest.substr(0, width);
        _rest.remove_prefix(field.size());
        return field;
    }

    int number(size_t width) { return CoreFunc::convert62To10(std::string(take(width))); }

    /// Takes the next character if it is `mark`.
    bool skip(char mark) { return _rest.starts_with(mark) && !take(1).empty(); }

private:
    std::string_view _rest;
};
