/*
 * Converts text between UTF-8 and UTF-16 one code point at a time. On the way to UTF-16, each step
 * takes one code point off the front of a view until the view is empty; on the way back, units are
 * paired where they can be and written out as bytes. Neither direction reports failure, so a
 * caller cannot tell a replaced character from a real U+FFFD.
 */
#include "java/Utf16.h"

#include <bit>

namespace java {
namespace {

constexpr char32_t kReplacement = 0xFFFD;
constexpr char32_t kLastCodePoint = 0x10FFFF;
constexpr char32_t kFirstPaired = 0x10000;
constexpr char32_t kHighSurrogates = 0xD800;
constexpr char32_t kLowSurrogates = 0xDC00;
constexpr int kSurrogateBits = 10;
constexpr char32_t kSurrogateMask = (1 << kSurrogateBits) - 1;

constexpr int kContinuationBits = 6;
constexpr unsigned kContinuationMask = (1 << kContinuationBits) - 1;
constexpr unsigned kContinuationMark = 0x80;

// Each surrogate range is 1024 units long and starts at a multiple of 1024, so clearing the low
// ten bits leaves its start: 0xDBFF becomes 0xD800.
bool isIn(char32_t surrogates, char32_t unit) {
    return (unit & ~kSurrogateMask) == surrogates;
}
bool isSurrogate(char32_t unit) {
    return isIn(kHighSurrogates, unit) || isIn(kLowSurrogates, unit);
}
int utf8Length(char32_t point) {
    return 1 + (point >= 0x80) + (point >= 0x800) + (point >= kFirstPaired);
}

// The text must not be empty. The byte is unsigned so that values from 0x80 up do not turn
// negative when widened.
unsigned char takeByte(std::string_view& text) {
    const auto byte = static_cast<unsigned char>(text.front());
    text.remove_prefix(1);
    return byte;
}

char32_t takeCodePoint(std::string_view& text) {
    const auto lead = takeByte(text);
    // The leading one bits give the length: 0xE2 is 11100010, so three bytes. None means ASCII,
    // and a single one is a continuation byte without its lead.
    const int length = std::countl_one(lead);
    if (length == 0)
        return lead;
    if (length == 1 || length > 4)
        return kReplacement;
    char32_t point = lead & (0xFF >> length);
    for (int i = 1; i < length; ++i) {
        // The byte is checked before it is taken, so one that breaks the sequence stays in the
        // text and starts the next code point: E2 41 gives U+FFFD and then "A".
        if (text.empty() || std::countl_one(static_cast<unsigned char>(text.front())) != 1)
            return kReplacement;
        point = point << kContinuationBits | (takeByte(text) & kContinuationMask);
    }
    // Comparing lengths refuses overlong forms: C0 80 decodes to 0, which needs one byte and not
    // two.
    return utf8Length(point) == length && point <= kLastCodePoint && !isSurrogate(point) ? point : kReplacement;
}

void appendUtf8(std::string& out, char32_t point) {
    const int length = utf8Length(point);
    // For three bytes 0xFF00 >> 3 is 0x1FE0, and the cast to char keeps 0xE0. One byte needs its
    // own case, as the shift would leave 0x80 set.
    const unsigned leadMark = length == 1 ? 0 : 0xFF00 >> length;
    out += static_cast<char>(leadMark | point >> kContinuationBits * (length - 1));
    for (int rest = length - 2; rest >= 0; --rest)
        out += static_cast<char>(kContinuationMark | (point >> kContinuationBits * rest & kContinuationMask));
}

} // namespace

std::u16string toUtf16(std::string_view text) {
    std::u16string units;
    while (!text.empty()) {
        const char32_t point = takeCodePoint(text);
        if (point < kFirstPaired) {
            units += static_cast<char16_t>(point);
        } else {
            // U+1F600 less 0x10000 is 0xF600, whose upper bits 0x3D give D83D. The low unit needs
            // no subtraction, as 0x10000 has no bits in the lower ten: 0x200 gives DE00.
            units += static_cast<char16_t>(kHighSurrogates + ((point - kFirstPaired) >> kSurrogateBits));
            units += static_cast<char16_t>(kLowSurrogates + (point & kSurrogateMask));
        }
    }
    return units;
}

std::string toUtf8(std::u16string_view text) {
    std::string bytes;
    for (std::size_t i = 0; i < text.size(); ++i) {
        char32_t point = text[i];
        // A pair takes two units, hence the extra step of i. A surrogate without its partner stays
        // as it is and is replaced below.
        if (isIn(kHighSurrogates, point) && i + 1 < text.size() && isIn(kLowSurrogates, text[i + 1]))
            point = kFirstPaired + ((point & kSurrogateMask) << kSurrogateBits) + (text[++i] & kSurrogateMask);
        appendUtf8(bytes, isSurrogate(point) ? kReplacement : point);
    }
    return bytes;
}

} // namespace java
