#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

struct _SDL_AudioStream;

namespace engine {

class SoundDecoder;

/// The samples of a sound in memory, made as they are asked for. Sounds come from patches and house ads too: only Ogg
/// Vorbis, MP3 and WAVE files are read.
class SoundFile {
public:
    /// The bytes must outlive it.
    SoundFile(std::span<const std::uint8_t> bytes, int sampleRate);
    ~SoundFile();
    SoundFile(const SoundFile&) = delete;

    /// Also false for a sampling rate that no sound has.
    bool isReadable() const;
    void rewind();
    /// Left and right in turn; how many there were. Fewer than asked for only at the end, which a loop passes unheard.
    std::size_t read(std::span<std::int16_t> samples, bool loops);
    /// Everything from here on; empty for what is unreadable or longer than a few minutes.
    std::vector<std::int16_t> readAll();

private:
    std::uint64_t dueSamples() const;
    std::size_t takeResampled(std::span<std::int16_t> samples);
    bool feedResampler(bool loops);

    int _sampleRate;
    std::unique_ptr<SoundDecoder> _decoder;
    std::unique_ptr<_SDL_AudioStream, void (*)(_SDL_AudioStream*)> _resampler;
    std::uint64_t _framesFed = 0;
    std::uint64_t _samplesTaken = 0;
};

} // namespace engine
