/*
 * Converts text to and from form encoding, byte by byte.
 */
#include "engine/base/UrlEncodeHelper.h"

namespace engine {
namespace {

bool isUnreserved(unsigned char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '_' ||
           c == '.' || c == '~';
}

} // namespace

unsigned char ToHex(unsigned char value) {
    return value < 10 ? '0' + value : 'A' + value - 10;
}

unsigned char FromHex(unsigned char digit) {
    if (digit >= 'A' && digit <= 'Z')
        return digit - 'A' + 10;
    if (digit >= 'a' && digit <= 'z')
        return digit - 'a' + 10;
    return digit - '0';
}

std::string UrlEncodeHelper::url_encode(const std::string& text) {
    std::string encoded;
    // Read as unsigned, bytes from 128 up still split into two digits from 0 to 15: 0xC3 gives 12
    // and 3, written "%C3".
    for (const unsigned char c : text) {
        if (isUnreserved(c))
            encoded += static_cast<char>(c);
        else if (c == ' ')
            encoded += '+';
        else
            encoded += {'%', static_cast<char>(ToHex(c / 16)), static_cast<char>(ToHex(c % 16))};
    }
    return encoded;
}

std::string UrlEncodeHelper::url_decode(const std::string& text) {
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // Both digits must lie inside the text. In "%41" at 0, 2 < 3 holds and 4 * 16 + 1 gives
        // 65, "A"; in "%4", 2 < 2 fails and the "%" is copied.
        if (text[i] == '%' && i + 2 < text.size()) {
            decoded += static_cast<char>(FromHex(text[i + 1]) * 16 + FromHex(text[i + 2]));
            i += 2;
        } else {
            decoded += text[i] == '+' ? ' ' : text[i];
        }
    }
    return decoded;
}

} // namespace engine
