#pragma once

#include "engine/base/Bytes.h"

namespace engine {

/// What can be told of a picture's file before a decoder touches it.
namespace pictureFile {

struct Sides {
    uint32_t width = 0;
    uint32_t height = 0;
};

/// Whether the game reads files of that size. A decoder clears memory for whatever one claims: gigabytes for a few
/// hostile bytes.
bool isReadable(Sides sides);

Sides sidesOfPng(std::span<const uint8_t> file);
Sides sidesOfWebp(std::span<const uint8_t> file);

struct JpegOutline {
    Sides sides;
    /// Each passes over the whole picture, however few bytes it has.
    int scanCount = 0;
};
JpegOutline outlineOfJpeg(std::span<const uint8_t> file);

/// Only the chunks that the picture is made of, as comments can unpack to gigabytes. Empty for a file that is cut
/// short: the decoder would read on behind its end for ever.
Bytes essentialsOfPng(std::span<const uint8_t> file);

} // namespace pictureFile
} // namespace engine
