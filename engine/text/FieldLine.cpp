/*
 * Splits the text of a font file into tagged lines with named fields, and reads single fields back
 * as text or as bounded numbers. The helpers share one moving view: each cuts what it has read off
 * the front, so the view holds just the unread rest. A line that makes no sense raises an
 * exception, which becomes a warning unless the text ends within that line.
 */
#include "engine/text/FieldLine.h"

#include "engine/base/Log.h"
#include "engine/base/Numbers.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace engine {
namespace {

/// Above every code point and every side of a picture.
constexpr float kLargestNumber = 2e6f;
constexpr std::string_view kBlanks = " \t";
constexpr std::string_view kLineEnds = "\r\n";

/// Cuts off what stands before the first stop, and the stop.
std::string_view takeUntil(std::string_view& text, std::string_view stops) {
    const std::string_view taken = text.substr(0, text.find_first_of(stops));
    // Without a stop the whole text is taken, and the minimum keeps the extra 1 from reaching past
    // the end.
    text.remove_prefix(std::min(text.size(), taken.size() + 1));
    return taken;
}

bool skipBlanks(std::string_view& text) {
    text.remove_prefix(std::min(text.size(), text.find_first_not_of(kBlanks)));
    return !text.empty();
}

/// Cuts off a quoted value with its quotes. It may hold quotes itself, so only one before a blank or the end closes it.
std::string_view takeQuoted(std::string_view& text) {
    size_t end = text.find('"', 1);
    // For "a"b" followed by a blank, the quote before b is passed over and the value is a"b.
    while (end != text.npos && end + 1 < text.size() && kBlanks.find(text[end + 1]) == kBlanks.npos)
        end = text.find('"', end + 1);
    if (end == text.npos)
        throw std::invalid_argument("a quoted value has no end");
    const std::string_view value = text.substr(1, end - 1);
    text.remove_prefix(end + 1);
    return value;
}

FieldLine parseLine(std::string_view text) {
    FieldLine line{std::string(takeUntil(text, kBlanks))};
    while (skipBlanks(text)) {
        if (text.find('=') == text.npos)
            throw std::invalid_argument("a field has no value");
        const std::string key(takeUntil(text, "="));
        line.fields[key] = text.starts_with('"') ? takeQuoted(text) : takeUntil(text, kBlanks);
    }
    return line;
}

} // namespace

std::vector<FieldLine> FieldLine::parse(std::string_view text) {
    std::vector<FieldLine> lines;
    while (!text.empty()) {
        // Must be asked before the line is cut off. A last line without a line end may be
        // incomplete, so a fault in it goes to the caller.
        const bool isCut = text.find_first_of(kLineEnds) == text.npos;
        std::string_view line = takeUntil(text, kLineEnds);
        if (!skipBlanks(line) || line.starts_with('#'))
            continue;
        try {
            lines.push_back(parseLine(line));
        } catch (const std::invalid_argument& fault) {
            if (isCut)
                throw;
            log::warn("A font is read without the line \"%.*s\": %s", int(line.size()), line.data(), fault.what());
        }
    }
    return lines;
}

std::string FieldLine::text(const std::string& key) const {
    const auto found = fields.find(key);
    return found == fields.end() ? std::string() : found->second;
}

float FieldLine::number(const std::string& key, float fallback) const {
    float value = fallback;
    readNumber(text(key), value);
    // NaN fails this comparison too and gives the fallback.
    return std::abs(value) <= kLargestNumber ? value : fallback;
}

} // namespace engine
