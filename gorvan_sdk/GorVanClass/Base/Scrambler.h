#pragma once

#include <functional>
#include <string>
#include <string_view>

/// The URL-safe forms of payloads. They take no key and hide nothing; the gateways and stored texts expect them.
/// Whatever cannot be undone gives the empty text.
namespace gorvan::scrambler {

/// Gzip in base64, swapped in pairs, with a filler before every ten characters. The text ends at its first zero byte.
std::string scramble(const std::string& text, const std::function<char()>& drawFiller);
std::string unscramble(std::string_view text);

/// Zlib in base64.
std::string pack(std::string_view bytes);
std::string unpack(std::string_view text);

std::string gzip(std::string_view bytes);
/// Takes gzip and zlib alike.
std::string inflate(std::string_view bytes);

} // namespace gorvan::scrambler

// For callers outside this repository.
/// Inflates gzip data into the caller's buffer in one pass; zlib's status, 1 when the stream has ended.
int gzDecompress(const char* source, int sourceLength, char* destination, int destinationLength);
