/*
 * Reads nested blocks and "name = value" lines into a tree of Properties, and turns single values
 * into numbers or flags. parse() strips the comments, then cuts the text at braces and line ends
 * and keeps a stack of the blocks still open; a closed block moves into the one around it. Values
 * stay text until parseNumbers() or getBool() interprets them.
 */
#include "engine/render/Properties.h"

#include "engine/base/Numbers.h"

namespace engine {
namespace {

constexpr std::string_view kBlanks = " \t\r";
constexpr size_t kDeepestNesting = 32;

// In a blank text the first search gives npos, so everything is removed; the npos + 1 of the
// second then wraps to 0.
std::string_view trimmed(std::string_view text) {
    text.remove_prefix(std::min(text.size(), text.find_first_not_of(kBlanks)));
    return text.substr(0, text.find_last_not_of(kBlanks) + 1);
}

std::string withoutComments(std::string_view text) {
    std::string kept;
    while (!text.empty()) {
        size_t length = 1;
        if (text.starts_with("//"))
            length = text.find('\n');
        else if (text.starts_with("/*"))
            length = std::min(text.find("*/", 2), text.size()) + 2;
        else
            kept += text.front();
        text.remove_prefix(std::min(length, text.size()));
    }
    return kept;
}

// "pass first one" gives the keyword "pass" and the id "first one"; an empty head leaves both
// empty.
Properties blockHeaded(std::string_view head) {
    const std::string_view keyword = head.substr(0, head.find_first_of(kBlanks));
    return {std::string(keyword), std::string(trimmed(head.substr(keyword.size())))};
}

/// An optional "-", a digit, then digits and at most one ".".
bool isPlainNumber(std::string_view text) {
    text.remove_prefix(text.starts_with('-') ? 1 : 0);
    return !text.empty() && text.front() != '.' && text.find_first_not_of("0123456789.") == text.npos &&
           std::ranges::count(text, '.') <= 1;
}

} // namespace

std::optional<Properties> Properties::parse(std::string_view text) {
    const std::string source = withoutComments(text);
    std::vector<Properties> open(1);
    // The brace of a block may stand on the line after its head.
    std::string_view head;
    for (size_t begin = 0; begin < source.size();) {
        const size_t end = std::min(source.find_first_of("{}\n", begin), source.size());
        const std::string_view piece = trimmed(std::string_view(source).substr(begin, end - begin));
        begin = end + 1;

        // Only the first "=" splits, so "a = b=c" gives the value "b=c".
        if (const size_t equals = piece.find('='); equals != piece.npos) {
            open.back().properties.push_back(
                {std::string(trimmed(piece.substr(0, equals))), std::string(trimmed(piece.substr(equals + 1)))});
            head = {};
        } else if (!piece.empty()) {
            head = piece;
        }

        // At the end of the text source[end] is the string's terminating null, which matches
        // neither brace.
        if (source[end] == '{') {
            // The top level counts too, so at most 31 blocks can be open inside one another.
            if (open.size() == kDeepestNesting)
                return std::nullopt;
            open.push_back(blockHeaded(head));
            head = {};
        } else if (source[end] == '}') {
            if (open.size() == 1)
                return std::nullopt;
            open[open.size() - 2].blocks.push_back(std::move(open.back()));
            open.pop_back();
            head = {};
        }
    }
    return open.size() == 1 ? std::optional(std::move(open.front())) : std::nullopt;
}

std::optional<Properties::Numbers> Properties::parseNumbers(std::string_view value) {
    std::vector<float> numbers;
    // With <= the part after a last comma counts even if it is empty: "1," has two parts and an
    // empty value has one.
    for (size_t begin = 0; begin <= value.size();) {
        const size_t end = std::min(value.find(',', begin), value.size());
        readNumber(trimmed(value.substr(begin, end - begin)), numbers.emplace_back());
        begin = end + 1;
    }

    Mat4 matrix;
    switch (numbers.size()) {
    case 1: return isPlainNumber(value) ? std::optional<Numbers>(numbers[0]) : std::nullopt;
    case 2: return Vec2(numbers[0], numbers[1]);
    case 3: return Vec3{numbers[0], numbers[1], numbers[2]};
    case 4: return Vec4{numbers[0], numbers[1], numbers[2], numbers[3]};
    case std::size(matrix.m): std::ranges::copy(numbers, matrix.m); return matrix;
    default: return std::nullopt;
    }
}

std::string Properties::getString(std::string_view name, std::string_view fallback) const {
    const auto found = std::ranges::find(properties, name, &Property::name);
    return found == properties.end() ? std::string(fallback) : found->value;
}

bool Properties::getBool(std::string_view name, bool fallback) const {
    // A missing name gives the fallback, but a present "1" or "True" is false even if the fallback
    // is true.
    return getString(name, fallback ? "true" : "false") == "true";
}

} // namespace engine
