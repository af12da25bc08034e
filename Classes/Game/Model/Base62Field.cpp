/*
 * Reads and writes fixed-width base-62 numbers inside a text.
 */
#include "Classes/Game/Model/Base62Field.h"

#include "Classes/Tool/CoreFunc.h"

#include <cctype>
#include <limits>

namespace {
constexpr int kBase = 62;
}

int Base62Field::read(std::string_view text) const {
    int64_t value = 0;
    for (size_t at = position; at < end(); ++at) {
        const bool isDigit = at < text.size() && std::isalnum(static_cast<unsigned char>(text[at]));
        const int digit = isDigit ? CoreFunc::kiv62num(text[at]) : 0;
        // Capped at each digit, so value * kBase stays within 64 bits however wide the field is.
        value = std::min<int64_t>(value * kBase + digit, std::numeric_limits<int>::max());
    }
    return static_cast<int>(value);
}

void Base62Field::write(std::string& text, int value) const {
    // A field full of z reads as the largest value that fits, which read() in turn caps at an int.
    const int largest = Base62Field{0, width}.read(std::string(width, 'z'));
    text.resize(std::max(text.size(), end()), '0');
    text.replace(position, width, CoreFunc::convert10To62(std::clamp(value, 0, largest), static_cast<int>(width)));
}
