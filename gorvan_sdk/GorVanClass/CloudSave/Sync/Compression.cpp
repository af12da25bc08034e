/*
 * Packs and unpacks a string with zlib, by way of a second string that replaces the first only on
 * success.
 */
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/Compression.h"

#include <zlib.h>

#include <array>

namespace {

Bytef* bytesOf(char* text) {
    return reinterpret_cast<Bytef*>(text);
}

} // namespace

bool QZUtils::compressStringInplace(std::string& data) {
    // The upper limit for this input, so the buffer cannot be too short; `compress2` lowers it to
    // the real length.
    uLongf size = compressBound(data.size());
    std::string packed(size, '\0');
    if (compress2(bytesOf(packed.data()), &size, bytesOf(data.data()), data.size(), Z_BEST_COMPRESSION) != Z_OK)
        return false;
    packed.resize(size);
    data = std::move(packed);
    return true;
}

bool QZUtils::decompressStringInplace(std::string& data) {
    constexpr std::size_t kMostBytes = 64 << 20;
    if (data.empty())
        return true;
    z_stream stream{.next_in = bytesOf(data.data()), .avail_in = static_cast<uInt>(data.size())};
    std::string unpacked;
    std::array<char, 32 << 10> chunk;
    int status = inflateInit(&stream);
    // Checked before each chunk, so at most 32 KiB come on top of the 64 MiB. Input that is cut
    // short ends the loop with an error status, too much output with Z_OK; neither is
    // Z_STREAM_END.
    while (status == Z_OK && unpacked.size() <= kMostBytes) {
        stream.next_out = bytesOf(chunk.data());
        stream.avail_out = chunk.size();
        status = inflate(&stream, Z_NO_FLUSH);
        unpacked.append(chunk.data(), chunk.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    if (status != Z_STREAM_END)
        return false;
    data = std::move(unpacked);
    return true;
}
