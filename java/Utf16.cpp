#include "java/Utf16.h"

#include <bit>

namespace java {
namespace {

constexpr char32_t replacement = 0xFFFD;
constexpr char32_t lastCodePoint = 0x10FFFF;
constexpr char32_t firstPaired = 0x10000;
constexpr char32_t highSurrogates = 0xD800;
constexpr char32_t lowSurrogates = 0xDC00;
constexpr int surrogateBits = 10;
constexpr char32_t surrogateMask = (1 << surrogateBits) - 1;

constexpr int continuationBits = 6;
constexpr unsigned continuationMask = (1 << continuationBits) - 1;
constexpr unsigned continuationMark = 0x80;

bool isIn(char32_t surrogates, char32_t unit) {
    return (unit & ~surrogateMask) == surrogates;
}
bool isSurrogate(char32_t unit) {
    return isIn(highSurrogates, unit) || isIn(lowSurrogates, unit);
}
int utf8Length(char32_t point) {
    return 1 + (point >= 0x80) + (point >= 0x800) + (point >= firstPaired);
}

unsigned char takeByte(std::string_view& text) {
    const auto byte = static_cast<unsigned char>(text.front());
    text.remove_prefix(1);
    return byte;
}

char32_t takeCodePoint(std::string_view& text) {
    const auto lead = takeByte(text);
    const int length = std::countl_one(lead);
    if (length == 0)
        return lead;
    if (length == 1 || length > 4)
        return replacement;
    char32_t point = lead & (0xFF >> length);
    for (int i = 1; i < length; ++i) {
        if (text.empty() || std::countl_one(static_cast<unsigned char>(text.front())) != 1)
            return replacement;
        point = point << continuationBits | (takeByte(text) & continuationMask);
    }
    return utf8Length(point) == length && point <= lastCodePoint && !isSurrogate(point) ? point : replacement;
}

void appendUtf8(std::string& out, char32_t point) {
    const int length = utf8Length(point);
    const unsigned leadMark = length == 1 ? 0 : 0xFF00 >> length;
    out += static_cast<char>(leadMark | point >> continuationBits * (length - 1));
    for (int rest = length - 2; rest >= 0; --rest)
        out += static_cast<char>(continuationMark | (point >> continuationBits * rest & continuationMask));
}

} // namespace

std::u16string toUtf16(std::string_view text) {
    std::u16string units;
    while (!text.empty()) {
        const char32_t point = takeCodePoint(text);
        if (point < firstPaired) {
            units += static_cast<char16_t>(point);
        } else {
            units += static_cast<char16_t>(highSurrogates + ((point - firstPaired) >> surrogateBits));
            units += static_cast<char16_t>(lowSurrogates + (point & surrogateMask));
        }
    }
    return units;
}

std::string toUtf8(std::u16string_view text) {
    std::string bytes;
    for (std::size_t i = 0; i < text.size(); ++i) {
        char32_t point = text[i];
        if (isIn(highSurrogates, point) && i + 1 < text.size() && isIn(lowSurrogates, text[i + 1]))
            point = firstPaired + ((point & surrogateMask) << surrogateBits) + (text[++i] & surrogateMask);
        appendUtf8(bytes, isSurrogate(point) ? replacement : point);
    }
    return bytes;
}

} // namespace java
