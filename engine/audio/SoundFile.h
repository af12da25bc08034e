#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace engine {

/// Sounds come from patches and house ads too: only Ogg Vorbis, MP3 and WAVE files are read, and none becomes more
/// samples than a few minutes take.
namespace soundFile {

/// Also false for a sampling rate that no sound has.
bool isReadable(std::span<const std::uint8_t> file);
/// Left and right in turn; empty for what is unreadable or too long.
std::vector<std::int16_t> decode(std::span<const std::uint8_t> file, int sampleRate);

} // namespace soundFile
} // namespace engine
