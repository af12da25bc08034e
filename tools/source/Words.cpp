/*
 * Takes texts apart into words, calls, numbers and characters, and writes numbers back as text.
 * `words`, `split` and `toCall` share one splitter that respects parentheses, and the number
 * readers all rest on `asNumber`, which reports failure by an empty result where the others throw.
 */
#include "tools/source/Words.h"

#include "tools/source/SourceError.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <cmath>
#include <limits>

namespace tools {

namespace {

constexpr std::string_view kBlanks = " \t\r\n";

// Splitting "a f(b c)" at blanks gives "a" and "f(b c)", since the depth is 1 at the inner blank.
// Neighbouring separators leave empty pieces, which `words` removes and `split` keeps.
Words splitOutsideParentheses(std::string_view text, std::string_view separators) {
    Words pieces;
    size_t start = 0;
    int depth = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        depth += (text[i] == '(') - (text[i] == ')');
        if (depth <= 0 && separators.find(text[i]) != std::string_view::npos) {
            pieces.emplace_back(trim(text.substr(start, i - start)));
            start = i + 1;
        }
    }
    // The last piece has no separator behind it, so the loop does not add it.
    pieces.emplace_back(trim(text.substr(start)));
    return pieces;
}

} // namespace

std::string_view trim(std::string_view text) {
    const size_t first = text.find_first_not_of(kBlanks);
    if (first == std::string_view::npos)
        return {};
    return text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
}

Words words(std::string_view text) {
    Words pieces = splitOutsideParentheses(text, kBlanks);
    std::erase(pieces, "");
    return pieces;
}

Words split(std::string_view text, char separator) {
    return trim(text).empty() ? Words{} : splitOutsideParentheses(text, {&separator, 1});
}

// Parentheses do not matter here, which lets `toCall` cut at the first one.
std::optional<std::pair<std::string, std::string>> cut(std::string_view text, char separator) {
    const size_t at = text.find(separator);
    if (at == std::string_view::npos)
        return std::nullopt;
    return std::pair{std::string(trim(text.substr(0, at))), std::string(trim(text.substr(at + 1)))};
}

std::string join(const Words& pieces, std::string_view separator) {
    std::string text;
    for (size_t i = 0; i < pieces.size(); ++i)
        text.append(i ? separator : "").append(pieces[i]);
    return text;
}

// The search goes on behind the inserted text, so a `to` that contains `from` is not replaced
// again. `from` must not be empty, as it would be found without end.
std::string replaceAll(std::string text, std::string_view from, std::string_view to) {
    for (size_t at = text.find(from); at != std::string::npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
    return text;
}

std::string inQuotes(std::string_view text) {
    return '"' + std::string(text) + '"';
}

// "f(a, g(b, c))" is cut into "f" and "a, g(b, c))". Without its last parenthesis the rest splits
// into "a" and "g(b, c)". For "f()" the rest is blank, so there are no arguments.
Call toCall(std::string_view text) {
    const auto parts = cut(text, '(');
    if (!parts)
        return {std::string(trim(text))};
    const std::string_view rest = parts->second;
    if (!rest.ends_with(')'))
        throw BadValue(inQuotes(text) + " lacks its closing parenthesis");
    return {parts->first, split(rest.substr(0, rest.size() - 1), ',')};
}

std::optional<double> asNumber(std::string_view text) {
    text = trim(text);
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be used up, so "12px" is no number. "inf" and "nan" do parse, but the
    // last test turns them away.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number))
        return std::nullopt;
    return number;
}

double toNumber(std::string_view text) {
    if (const auto number = asNumber(text))
        return *number;
    throw BadValue(inQuotes(text) + " is no number");
}

int toInteger(std::string_view text) {
    const double number = toNumber(text);
    // The range is checked before the cast, which is undefined for a number that does not fit.
    if (number != std::floor(number) || std::abs(number) > std::numeric_limits<int>::max())
        throw BadValue(inQuotes(text) + " is no whole number");
    return static_cast<int>(number);
}

bool toFlag(std::string_view text) {
    // The true words stand at the odd places, 1 and 3.
    return toChoice(trim(text), "false true 0 1") % 2 == 1;
}

std::vector<double> toNumbers(std::string_view text, size_t fewest, size_t most) {
    std::vector<double> numbers;
    for (const std::string& word : words(text))
        numbers.push_back(toNumber(word));
    if (numbers.size() < fewest || numbers.size() > most) {
        const std::string range = fewest == most ? "" : " to " + std::to_string(most);
        throw BadValue(inQuotes(text) + " should be " + std::to_string(fewest) + range + " numbers");
    }
    return numbers;
}

int toChoice(std::string_view word, std::string_view choices) {
    const Words known = words(choices);
    const auto found = std::ranges::find(known, word);
    if (found == known.end())
        throw BadValue(inQuotes(word) + " is none of: " + join(known, ", "));
    return static_cast<int>(found - known.begin());
}

// "2.500000" loses its zeros and becomes "2.5"; "3.000000" becomes "3." and then "3". The point
// keeps the zeros of 100 from being removed. A tiny negative number would leave "-0".
std::string numberText(double number) {
    std::string text = std::to_string(number);
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.'))
        text.pop_back();
    return text == "-0" ? "0" : text;
}

bool matches(std::string_view pattern, std::string_view text) {
    const size_t star = pattern.find('*');
    if (star == std::string_view::npos)
        return pattern == text;
    if (!text.starts_with(pattern.substr(0, star)))
        return false;
    // Tries each length for the star, the empty one first and the whole remainder last. For "a*c"
    // and "abc", "c" fails against "bc" and then fits "c".
    for (size_t rest = star; rest <= text.size(); ++rest) {
        if (matches(pattern.substr(star + 1), text.substr(rest)))
            return true;
    }
    return false;
}

std::u32string decodeUtf8(std::string_view text) {
    constexpr char32_t kSmallestOfLength[] = {0, 0, 0x80, 0x800, 0x10000};
    std::u32string characters;
    for (size_t at = 0; at < text.size();) {
        const auto lead = static_cast<unsigned char>(text[at++]);
        // The leading one bits give the length of the sequence: none for ASCII, two to four for
        // longer ones. Exactly one marks a continuation byte, which cannot come first.
        const int length = std::countl_one(lead);
        bool valid = length != 1 && length <= 4;
        // Keeps the payload bits. For the bytes c3 a9 the mask is 0x1f, which leaves 3, and the
        // loop then makes 3 << 6 | 0x29, which is 0xe9.
        char32_t character = lead & (0x7f >> length);
        for (int i = 1; valid && i < length; ++i, ++at) {
            valid = at < text.size() && (text[at] & 0xc0) == 0x80;
            character = character << 6 | (valid ? text[at] & 0x3f : 0);
        }
        const bool surrogate = character >= 0xd800 && character <= 0xdfff;
        // `valid` must be tested first, as it keeps the length within the table. The table rejects
        // characters written with more bytes than they need.
        if (!valid || surrogate || character < kSmallestOfLength[length] || character > 0x10ffff)
            throw BadValue("the text is not UTF-8");
        characters += character;
    }
    return characters;
}

} // namespace tools
