/*
 * Reads sizes and structure straight from the bytes of PNG, JPEG and WebP files, without unpacking
 * pixels. The sides found here are meant for isReadable, while essentialsOfPng makes a reduced
 * copy of a PNG. No function checks what kind of file it was given, so the caller has to know.
 */
#include "engine/render/PictureFile.h"

#include "engine/render/Image.h"

#include <algorithm>

namespace engine::pictureFile {
namespace {

// Stops at the end of the file: an offset beyond it gives 0, and a number cut short is made of the
// bytes that are there.
uint32_t bigEndianAt(std::span<const uint8_t> bytes, size_t offset, size_t length) {
    uint32_t number = 0;
    for (size_t i = offset; i < std::min(offset + length, bytes.size()); ++i)
        number = number << 8 | bytes[i];
    return number;
}

uint32_t littleEndianAt(std::span<const uint8_t> bytes, size_t offset, size_t length) {
    uint32_t number = 0;
    for (size_t i = std::min(offset + length, bytes.size()); i > offset; --i)
        number = number << 8 | bytes[i - 1];
    return number;
}

} // namespace

bool isReadable(Sides sides) {
    constexpr uint64_t kMostPixels = 8192 * 4096;
    // Multiplied in 64 bits, as two claimed 32-bit sides can overflow. 8192 by 4096 just passes;
    // 8192 by 8192 keeps to the side limit but has twice the pixels allowed.
    return std::max(sides.width, sides.height) <= Image::kMaxSide &&
           uint64_t(sides.width) * sides.height <= kMostPixels;
}

Sides sidesOfPng(std::span<const uint8_t> file) {
    return {bigEndianAt(file, 16, 4), bigEndianAt(file, 20, 4)};
}

// Walks the segments, passing over stray bytes and the pixels' own as the decoder does.
JpegOutline outlineOfJpeg(std::span<const uint8_t> file) {
    constexpr uint32_t kStartOfScan = 0xffda;
    JpegOutline outline;
    for (size_t at = 2; at < file.size();) {
        const uint32_t marker = bigEndianAt(file, at, 2);
        // These two lie in the range of the frame markers but hold no sides.
        const bool isTable = marker == 0xffc4 || marker == 0xffcc;
        const bool isFrame = marker >> 4 == 0xffc && !isTable;
        if (isFrame && outline.sides.width == 0)
            outline.sides = {bigEndianAt(file, at + 7, 2), bigEndianAt(file, at + 5, 2)};
        outline.scanCount += marker == kStartOfScan;
        const bool hasLength = isTable || isFrame || (marker >= kStartOfScan && marker < 0xffff);
        // Moves on by at least one byte, so the loop ends even with a length of 0. The length
        // counts its own two bytes but not the marker: 17 means a step of 19.
        at += hasLength ? 2 + bigEndianAt(file, at + 2, 2) : 1;
    }
    return outline;
}

// Each of the three kinds of first chunk has a form of its own.
Sides sidesOfWebp(std::span<const uint8_t> file) {
    constexpr uint32_t kSideBits = 0x3fff;
    switch (littleEndianAt(file, 15, 1)) {
    case 'X': return {littleEndianAt(file, 24, 3) + 1, littleEndianAt(file, 27, 3) + 1};
    case 'L': {
        const uint32_t packed = littleEndianAt(file, 21, 4);
        // Both are stored less one, in 14 bits each: 802915 is 49 * 16384 + 99, so 100 wide and 50
        // high.
        return {(packed & kSideBits) + 1, (packed >> 14 & kSideBits) + 1};
    }
    default: return {littleEndianAt(file, 26, 2) & kSideBits, littleEndianAt(file, 28, 2) & kSideBits};
    }
}

Bytes essentialsOfPng(std::span<const uint8_t> file) {
    constexpr size_t kSignatureSize = 8;
    constexpr size_t kSizeWithoutContent = 12;
    constexpr char kAncillary = 0x20;

    const auto signature = file.first(std::min(kSignatureSize, file.size()));
    Bytes essentials(signature.begin(), signature.end());
    for (size_t at = kSignatureSize, size = 0; at + kSizeWithoutContent <= file.size(); at += size) {
        // The stored length is that of the content alone: 13 bytes make a chunk of 25.
        size = kSizeWithoutContent + bigEndianAt(file, at, 4);
        if (size > file.size() - at)
            return {};
        const auto chunk = file.subspan(at, size);
        const std::string_view kind = asText(chunk).substr(4, 4);
        // A lower-case first letter marks a chunk as optional. tRNS has one too, but without it
        // the picture would lose its transparency.
        if (!(kind[0] & kAncillary) || kind == "tRNS")
            essentials.insert(essentials.end(), chunk.begin(), chunk.end());
        if (kind == "IEND")
            return essentials;
    }
    return {};
}

} // namespace engine::pictureFile
