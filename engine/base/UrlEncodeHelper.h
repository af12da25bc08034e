#pragma once

#include <string>

namespace engine {

/// The upper-case digit of a value from 0 to 15.
unsigned char ToHex(unsigned char value);
/// The value of a digit in either case; not validated.
unsigned char FromHex(unsigned char digit);

/// Form encoding of query values: a space is "+", whatever is not unreserved "%XX".
class UrlEncodeHelper {
public:
    static std::string url_encode(const std::string& text);
    /// A "%" with fewer than two characters behind it is copied.
    static std::string url_decode(const std::string& text);
};

} // namespace engine
