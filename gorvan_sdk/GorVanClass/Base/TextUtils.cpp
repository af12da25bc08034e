/*
 * Small helpers for formatting, replacing, splitting and converting text, with two for files and
 * one for the time. They share no state. Both replacing functions run through `substitute` and
 * differ in how far they move on after a match, and `split1` is `rt_split` on a fresh vector.
 */
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"

#include "engine/base/Clock.h"
#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"

#include <algorithm>
#include <climits>
#include <cstdlib>
#include <fstream>

namespace {

constexpr std::size_t kLongestFormatted = 102399;

/// Writes the replacement for each match and goes on `consumed` characters behind the match's start.
std::string substitute(const std::string& text, const std::string& pattern, const std::string& replacement,
                       std::size_t consumed) {
    // An empty pattern is found at any position, and with `consumed` at 0 the loop would not end.
    if (pattern.empty())
        return text;
    std::string result;
    std::size_t from = 0;
    // With "aaa", "aa" and "x", `replaceString` moves on by 2 and gives "xa"; `GTReplace` moves on
    // by 1, matches again at 1 and gives "xxa".
    for (std::size_t at; (at = text.find(pattern, from)) != std::string::npos; from = at + consumed)
        result.append(text, from, at - from).append(replacement);
    return result.append(text, from);
}

} // namespace

std::string GTFormat(const char* pattern, ...) {
    va_list arguments;
    va_start(arguments, pattern);
    const std::string text = engine::formatList(pattern, arguments);
    va_end(arguments);
    return text.substr(0, kLongestFormatted);
}

std::string replaceString(const std::string& text, const std::string& pattern, const std::string& replacement) {
    return substitute(text, pattern, replacement, pattern.size());
}

std::string GTReplace(const std::string& text, const std::string& pattern, const std::string& replacement) {
    return substitute(text, pattern, replacement, 1);
}

std::string deleteSubString(const std::string& text, const std::string& part) {
    // In one pass, because the text may be a stranger's and long.
    std::string kept;
    // For "aabb" without "ab", `kept` grows to "aab", shrinks to "a", grows to "ab" and ends
    // empty. An empty part removes nothing.
    for (const char c : text) {
        kept += c;
        if (kept.ends_with(part))
            kept.resize(kept.size() - part.size());
    }
    return kept;
}

std::vector<std::string> split1(const std::string& text, const std::string& separators) {
    std::vector<std::string> pieces;
    rt_split(text, separators, pieces);
    return pieces;
}

// "a,,b" split at "," adds "a", "" and "b". An empty text still adds one empty piece, and what
// `pieces` held before stays.
void rt_split(const std::string& text, const std::string& separators, std::vector<std::string>& pieces) {
    std::size_t from = 0;
    for (std::size_t at; (at = text.find_first_of(separators, from)) != std::string::npos; from = at + 1)
        pieces.push_back(text.substr(from, at - from));
    pieces.push_back(text.substr(from));
}

int string2Int(const std::string& text) {
    // A number beyond `long long` stops at that type's limits first, so "99999999999" and longer
    // ones give INT_MAX instead of wrapping around.
    return static_cast<int>(std::clamp<long long>(std::strtoll(text.c_str(), nullptr, 10), INT_MIN, INT_MAX));
}

float string2Float(const std::string& text) {
    return std::strtof(text.c_str(), nullptr);
}

std::string int2String(int number) {
    return std::to_string(number);
}

std::string long2String(long number) {
    return std::to_string(number);
}

int write_string_to_file_append(const std::string& path, const std::string& text) {
    std::ofstream(path) << text << '\n';
    return 0;
}

std::string readFileWithPath(const std::string& path) {
    std::ifstream file(path);
    std::string joined;
    for (std::string line; std::getline(file, line);)
        joined += line;
    return joined;
}

int getTime() {
    return gorvan::truncated(engine::Clock::wallSeconds());
}
