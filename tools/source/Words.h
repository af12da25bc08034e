#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Taking texts apart. What cannot be read throws BadValue.
namespace tools {

using Words = std::vector<std::string>;

std::string_view trim(std::string_view text);

/// The pieces between blanks. Blanks inside parentheses do not part.
Words words(std::string_view text);

/// The trimmed pieces between separators outside parentheses, empty ones included. A blank text has none.
Words split(std::string_view text, char separator);

/// The trimmed texts before and after the first separator.
std::optional<std::pair<std::string, std::string>> cut(std::string_view text, char separator);

std::string join(const Words& pieces, std::string_view separator = " ");
std::string replaceAll(std::string text, std::string_view from, std::string_view to);
std::string inQuotes(std::string_view text);

/// "name(a, b)", or a bare name without arguments.
struct Call {
    std::string name;
    Words arguments;
};
Call toCall(std::string_view text);

std::optional<double> asNumber(std::string_view text);
double toNumber(std::string_view text);
int toInteger(std::string_view text);
bool toFlag(std::string_view text);

/// Between `fewest` and `most` numbers, parted by blanks.
std::vector<double> toNumbers(std::string_view text, size_t fewest, size_t most);

/// The place of a word among blank-separated choices.
int toChoice(std::string_view word, std::string_view choices);

/// The shortest text for a number rounded to six decimals.
std::string numberText(double number);

/// Whether the text fits a pattern in which "*" stands for any text.
bool matches(std::string_view pattern, std::string_view text);

std::u32string decodeUtf8(std::string_view text);

} // namespace tools
