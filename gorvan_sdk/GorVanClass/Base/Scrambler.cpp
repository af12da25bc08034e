/*
 * Compresses payloads with zlib and writes them as URL-safe base64, and turns such texts back.
 * `scramble` gzips, encodes, swaps neighbouring characters and then puts in the fillers;
 * `unscramble` drops the fillers first, swaps back and leaves the rest to `unpack`. `pack` shares
 * the encoding, but with the zlib wrapper and without the swapping. `gzDecompress` stands apart
 * and calls zlib directly on the caller's buffers.
 */
#include "gorvan_sdk/GorVanClass/Base/Scrambler.h"

#include "engine/base/Codecs.h"

#define ZLIB_CONST
#include <zlib.h>

#include <algorithm>

namespace {

constexpr int kZlibWindow = MAX_WBITS;
constexpr int kGzipWindow = MAX_WBITS + 16;
constexpr int kMemoryLevel = 8;
constexpr std::size_t kCharactersPerFiller = 10;

void setBuffers(z_stream& stream, std::string_view input, char* output, std::size_t capacity) {
    stream.next_in = reinterpret_cast<const Bytef*>(input.data());
    stream.avail_in = static_cast<uInt>(input.size());
    stream.next_out = reinterpret_cast<Bytef*>(output);
    stream.avail_out = static_cast<uInt>(capacity);
}

std::string deflateWith(int windowBits, std::string_view bytes) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, windowBits, kMemoryLevel, Z_DEFAULT_STRATEGY) != Z_OK)
        return {};
    // The bound covers the whole output, so a single `deflate` call with Z_FINISH can reach the
    // end of the stream. It is asked after `deflateInit2` because it depends on the window and
    // wrapper chosen there.
    std::string packed(deflateBound(&stream, bytes.size()), '\0');
    setBuffers(stream, bytes, packed.data(), packed.size());
    const bool finished = deflate(&stream, Z_FINISH) == Z_STREAM_END;
    packed.resize(finished ? stream.total_out : 0);
    deflateEnd(&stream);
    return packed;
}

std::string toUrlSafeBase64(std::string_view bytes) {
    std::string text = engine::base64Encode(bytes);
    std::ranges::replace(text, '+', '-');
    std::ranges::replace(text, '/', '_');
    return text;
}

// "abcde" becomes "badce": an odd last character keeps its place. A second pass restores the text,
// so both directions use this.
std::string swapPairs(std::string text) {
    for (std::size_t i = 0; i + 1 < text.size(); i += 2)
        std::swap(text[i], text[i + 1]);
    return text;
}

} // namespace

namespace gorvan::scrambler {

std::string scramble(const std::string& text, const std::function<char()>& drawFiller) {
    const std::string swapped = swapPairs(toUrlSafeBase64(gzip(text.c_str())));
    std::string scrambled;
    for (std::size_t i = 0; i < swapped.size(); i += kCharactersPerFiller)
        scrambled += drawFiller() + swapped.substr(i, kCharactersPerFiller);
    return scrambled;
}

std::string unscramble(std::string_view text) {
    std::string swapped;
    // Fillers stand at 0, 11, 22 and so on, so the pieces are read from 1, 12 and 23: 25
    // characters had been scrambled into 28.
    for (std::size_t i = 1; i < text.size(); i += kCharactersPerFiller + 1)
        swapped += text.substr(i, kCharactersPerFiller);
    return unpack(swapPairs(std::move(swapped)));
}

std::string pack(std::string_view bytes) {
    return toUrlSafeBase64(deflateWith(kZlibWindow, bytes));
}

std::string unpack(std::string_view text) {
    std::string base64(text.substr(0, text.find('\0')));
    std::ranges::replace(base64, '-', '+');
    std::ranges::replace(base64, '_', '/');
    return std::string(engine::asText(engine::inflate(engine::base64Decode(base64))));
}

std::string gzip(std::string_view bytes) {
    return deflateWith(kGzipWindow, bytes);
}

std::string inflate(std::string_view bytes) {
    return std::string(engine::asText(engine::inflate(engine::toBytes(bytes))));
}

} // namespace gorvan::scrambler

int gzDecompress(const char* source, int sourceLength, char* destination, int destinationLength) {
    // A negative length would turn into a huge one when it is cast to an unsigned type below.
    if (sourceLength < 0 || destinationLength < 0)
        return Z_BUF_ERROR;
    z_stream stream{};
    if (const int status = inflateInit2(&stream, kGzipWindow); status != Z_OK)
        return status;
    setBuffers(stream, {source, static_cast<std::size_t>(sourceLength)}, destination, destinationLength);
    const int status = inflate(&stream, Z_FINISH);
    inflateEnd(&stream);
    return status;
}
