#include "engine/text/FieldLine.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

namespace engine {
namespace {

/// Above every code point and every side of a picture.
constexpr float kLargestNumber = 2e6f;

/// Cuts off what stands before the first stop, and the stop.
std::string_view takeUntil(std::string_view& text, std::string_view stops) {
    const std::string_view taken = text.substr(0, text.find_first_of(stops));
    text.remove_prefix(std::min(text.size(), taken.size() + 1));
    return taken;
}

bool skipBlanks(std::string_view& text) {
    text.remove_prefix(std::min(text.size(), text.find_first_not_of(" \t")));
    return !text.empty();
}

FieldLine parseLine(std::string_view text) {
    FieldLine line{std::string(takeUntil(text, " \t"))};
    while (skipBlanks(text)) {
        if (text.find('=') == text.npos)
            throw std::invalid_argument("a field of \"" + line.tag + "\" has no value");
        const std::string key(takeUntil(text, "="));
        const bool quoted = text.starts_with('"');
        text.remove_prefix(quoted ? 1 : 0);
        if (quoted && text.find('"') == text.npos)
            throw std::invalid_argument("the value of \"" + key + "\" has no end");
        line.fields[key] = takeUntil(text, quoted ? "\"" : " \t");
    }
    return line;
}

} // namespace

std::vector<FieldLine> FieldLine::parse(std::string_view text) {
    std::vector<FieldLine> lines;
    while (!text.empty()) {
        std::string_view line = takeUntil(text, "\r\n");
        if (skipBlanks(line) && !line.starts_with('#'))
            lines.push_back(parseLine(line));
    }
    return lines;
}

std::string FieldLine::text(const std::string& key) const {
    const auto found = fields.find(key);
    return found == fields.end() ? std::string() : found->second;
}

float FieldLine::number(const std::string& key, float fallback) const {
    const std::string digits = text(key);
    float value = fallback;
    std::from_chars(digits.data(), digits.data() + digits.size(), value);
    return std::abs(value) <= kLargestNumber ? value : fallback;
}

} // namespace engine
