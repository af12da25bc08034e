#pragma once

#include "engine/base/Bytes.h"

#include <array>
#include <iosfwd>
#include <string>

namespace engine {

/// Standard alphabet, padded, without line breaks.
std::string base64Encode(std::string_view data);
/// Blanks and line breaks are skipped; anything else that is not base64 gives no bytes.
Bytes base64Decode(std::string_view text);

std::array<std::uint8_t, 16> md5(std::string_view data);
/// 32 lower-case digits.
std::string md5Hex(std::string_view data);
/// Of the rest of a stream, which is never held whole.
std::string md5Hex(std::istream& stream);

/// Unpacks a whole gzip or zlib stream. No bytes when it is broken or would pass 64 MB.
Bytes inflate(std::span<const std::uint8_t> packed);

} // namespace engine
