/*
 * Turns bytes into text forms and back, and unpacks compressed data, with OpenSSL and zlib doing
 * the work. Both hex digests end in the same digit writer, whether the data came as one view or
 * block by block from a stream. Base64 and inflate results are first sized for the worst case or a
 * guess, then cut to the length really produced. Bad input gives an empty result.
 */
#include "engine/base/Codecs.h"

#include "engine/base/Strings.h"

#include <openssl/evp.h>
#include <zlib.h>

#include <algorithm>
#include <cctype>
#include <istream>

namespace engine {
namespace {

std::string hexOf(std::span<const std::uint8_t> bytes) {
    std::string digits;
    for (const auto byte : bytes)
        digits += format("%02x", byte);
    return digits;
}

} // namespace

std::string base64Encode(std::string_view data) {
    // Three bytes become four characters, rounded up, and the encoder also writes a closing zero:
    // 5 bytes need 8 + 1. The resize to its return value drops that zero.
    Bytes text((data.size() + 2) / 3 * 4 + 1);
    text.resize(EVP_EncodeBlock(text.data(), reinterpret_cast<const std::uint8_t*>(data.data()),
                                static_cast<int>(data.size())));
    return std::string(asText(text));
}

Bytes base64Decode(std::string_view text) {
    Bytes digits = toBytes(text);
    std::erase_if(digits, [](std::uint8_t c) { return std::isspace(c); });
    const auto firstPad = std::find(digits.begin(), digits.end(), '=');
    const auto padding = digits.end() - firstPad;
    // Everything from the first '=' on must be '=', so "QQ==" passes and "Q=Q=" does not.
    if (digits.empty() || padding > 2 || std::count(firstPad, digits.end(), '=') != padding)
        return {};

    Bytes data(digits.size());
    const int length = EVP_DecodeBlock(data.data(), digits.data(), static_cast<int>(digits.size()));
    // The decoder counts padding as zero bytes: "QUI=" reports 3, of which 2 are data. Its -1 for
    // failure is below any padding and gives 0.
    data.resize(length < padding ? 0 : length - padding);
    return data;
}

std::array<std::uint8_t, 16> md5(std::string_view data) {
    std::array<std::uint8_t, 16> digest{};
    EVP_Digest(data.data(), data.size(), digest.data(), nullptr, EVP_md5(), nullptr);
    return digest;
}

std::string md5Hex(std::string_view data) {
    return hexOf(md5(data));
}

std::string md5Hex(std::istream& stream) {
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    EVP_DigestInit(context.get(), EVP_md5());
    // The last, short read fails but still delivers bytes, so the loop tests the count and not the
    // stream.
    for (std::array<char, 1024> block; stream.read(block.data(), block.size()).gcount() > 0;)
        EVP_DigestUpdate(context.get(), block.data(), stream.gcount());
    std::array<std::uint8_t, 16> digest{};
    EVP_DigestFinal(context.get(), digest.data(), nullptr);
    return hexOf(digest);
}

Bytes inflate(std::span<const std::uint8_t> packed) {
    constexpr std::size_t kLimit = 64 << 20;
    constexpr std::size_t kFirstGuess = 4096;
    constexpr int kDetectHeader = 32;

    z_stream stream{};
    stream.next_in = const_cast<Bytef*>(packed.data());
    stream.avail_in = static_cast<uInt>(packed.size());
    if (inflateInit2(&stream, MAX_WBITS + kDetectHeader) != Z_OK)
        return {};

    Bytes data;
    int status = Z_OK;
    while (status == Z_OK && data.size() < kLimit) {
        data.resize(std::clamp(data.size() * 2, kFirstGuess, kLimit));
        // Growing may move the buffer, so the output position is worked out anew from the total.
        stream.next_out = data.data() + stream.total_out;
        stream.avail_out = static_cast<uInt>(data.size() - stream.total_out);
        status = ::inflate(&stream, Z_NO_FLUSH);
    }
    // A cut-off stream or one stopped by the limit has not reached its end, and its partial output
    // is dropped.
    data.resize(status == Z_STREAM_END ? stream.total_out : 0);
    inflateEnd(&stream);
    return data;
}

} // namespace engine
