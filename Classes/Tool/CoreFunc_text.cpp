/*
 * Replaces patterns in strings, converts numbers to and from text, and shortens runs of zeros to
 * single symbols. The std::string functions return their own copies, while replace_str and
 * replaceAll return either the caller's pointer or one shared buffer. A pointer into that buffer
 * holds only until the next replacement that writes to it, so copy the text to keep it.
 */
#include "Classes/Tool/CoreFunc.h"
#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"

#include <algorithm>
#include <climits>
#include <cstring>
#include <string_view>

namespace {

constexpr std::string_view kBase62Digits = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
constexpr int kBase = kBase62Digits.size();

struct ZeroRun {
    const char* symbol;
    const char* zeros;
};
// Longest run first: seven zeros must become "_", which a shorter run tried earlier would break
// up. Ten zeros become "*^".
constexpr ZeroRun kZeroRuns[] = {{"*", "00000000"}, {"_", "0000000"}, {"&", "000000"}, {"%", "00000"},
                                 {"$", "0000"},     {"#", "000"},     {"^", "00"}};

constexpr std::size_t kSharedTextLimit = 40959;

// Cuts the text to kSharedTextLimit bytes. The callers finish the new text before it gets here, so
// their input may itself be an earlier result. There is no lock, so calls must not overlap between
// threads.
const char* keepInSharedBuffer(std::string text) {
    static auto* buffer = new std::string;
    *buffer = std::move(text);
    buffer->resize(std::min(buffer->size(), kSharedTextLimit));
    return buffer->c_str();
}

bool replaceFirst(std::string& text, std::string_view pattern, std::string_view replacement) {
    // An empty pattern would be found at position 0 and insert the replacement there, so it counts
    // as not found.
    const std::size_t at = pattern.empty() ? std::string::npos : text.find(pattern);
    if (at != std::string::npos)
        text.replace(at, pattern.size(), replacement);
    return at != std::string::npos;
}

} // namespace

std::string CoreFunc::replace(const std::string& text, const std::string& pattern, const std::string& replacement) {
    return replaceString(text, pattern, replacement);
}

std::string CoreFunc::replaceCompress(const std::string& text, const std::string& pattern,
                                      const std::string& replacement) {
    return replace(text, pattern, replacement);
}

// The result is a new allocation even when nothing was replaced; the caller must release it with
// free().
char* CoreFunc::replace(char* text, char* from, char* to) {
    std::string result = text;
    replaceFirst(result, from, to);
    return strdup(result.c_str());
}

const char* CoreFunc::replace_str(const char* text, const char* pattern, const char* replacement) {
    std::string result = text;
    return replaceFirst(result, pattern, replacement) ? keepInSharedBuffer(std::move(result)) : text;
}

const char* CoreFunc::replaceAll(const char* text, const char* pattern, const char* replacement) {
    if (!*pattern || !std::strstr(text, pattern))
        return text;
    // A replacement that holds the pattern would be found again for ever.
    if (std::strstr(replacement, pattern))
        return keepInSharedBuffer(replaceString(text, pattern, replacement));
    std::string result = text;
    // Each pass searches from the start, so matches formed by a replacement are replaced too:
    // "aab" with "ab" to "b" ends as "b". The limit stops a text that keeps growing this way.
    const std::size_t limit = std::max(result.size(), kSharedTextLimit);
    while (replaceFirst(result, pattern, replacement) && result.size() <= limit) {
    }
    return keepInSharedBuffer(std::move(result));
}

std::vector<std::string> CoreFunc::split1(const std::string& text, const std::string& delimiters) {
    // The leading :: picks the global function; without it the member would call itself.
    return ::split1(text, delimiters);
}

int CoreFunc::string2Int(const std::string& text) {
    return ::string2Int(text);
}

std::string CoreFunc::int2String(int number) {
    return std::to_string(number);
}

std::string CoreFunc::intConvertChar(int number) {
    if (number < 1'000 || number >= 1'000'000'000)
        return int2String(number);
    // 1234567 becomes "1,234,567", and the padding keeps 1005 as "1,005". Numbers below 1000,
    // negative ones included, and those from a billion up get no commas.
    return intConvertChar(number / 1000) + engine::format(",%03d", number % 1000);
}

char CoreFunc::kiv62char(int digit) {
    return digit >= 0 && digit < kBase ? kBase62Digits[digit] : '0';
}

int CoreFunc::kiv62num(char digit) {
    const auto code = static_cast<signed char>(digit);
    if (code < 'A')
        return code - '0';
    if (code < 'a')
        return code - 'A' + 10;
    return code <= 'z' ? code - 'a' + 36 : -1;
}

int CoreFunc::convert62To10(const std::string& text) {
    std::int64_t value = 0;
    // "1A" gives 1 * 62 + 10 = 72. The cap at each step keeps the 64-bit product from overflowing,
    // and negative digit values count as 0.
    for (const char digit : text)
        value = std::min<std::int64_t>(value * kBase + std::max(kiv62num(digit), 0), INT_MAX);
    return static_cast<int>(value);
}

std::string CoreFunc::convert10To62(int value, int width) {
    std::string text;
    // Digits come out lowest first and go in at the front; 72 with width 3 gives "01A". Width is a
    // minimum, and with width 0 the value 0 gives an empty text.
    for (; value > 0 || std::ssize(text) < width; value /= kBase)
        text.insert(text.begin(), kiv62char(value % kBase));
    return text;
}

std::string CoreFunc::compressZeros(std::string text) {
    for (const auto& [symbol, zeros] : kZeroRuns)
        text = replaceCompress(text, zeros, symbol);
    return text;
}

// Undoes compressZeros only for texts that held none of the symbols before: a "$" of the text's
// own would also turn into four zeros.
std::string CoreFunc::expandZeros(std::string text) {
    for (const auto& [symbol, zeros] : kZeroRuns)
        text = replace(text, std::string(symbol), zeros);
    return text;
}
