#pragma once

#include <cstdint>
#include <memory>
#include <span>

namespace engine {

/// The samples that a sound file in memory holds, at its own rate.
class SoundDecoder {
public:
    /// Null for what is no Ogg Vorbis, MP3 or WAVE file. The bytes must outlive it.
    static std::unique_ptr<SoundDecoder> open(std::span<const std::uint8_t> bytes);
    virtual ~SoundDecoder() = default;

    virtual int channels() const = 0;
    virtual int sampleRate() const = 0;
    virtual bool rewind() = 0;
    /// Some samples of each channel in turn; empty at the end. The next call writes over them.
    virtual std::span<const float> next() = 0;
};

} // namespace engine
