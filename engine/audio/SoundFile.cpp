#include "engine/audio/SoundFile.h"

#include <SDL.h>
#include <sndfile.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>

namespace engine::soundFile {
namespace {

constexpr int kLowestRate = 8000;
constexpr int kHighestRate = 192000;
constexpr int kStereo = 2;
constexpr int kMostSeconds = 180;
constexpr int kFramesAtOnce = 4096;

/// A file in memory, as the library reads it.
class Reader {
public:
    explicit Reader(std::span<const std::uint8_t> bytes) : _bytes(bytes) {
        SF_VIRTUAL_IO access{&size, &seek, &read, nullptr, &tell};
        _file.reset(sf_open_virtual(&access, SFM_READ, &_info, this));
    }

    bool isReadable() const {
        const int container = _info.format & SF_FORMAT_TYPEMASK;
        const int encoding = _info.format & SF_FORMAT_SUBMASK;
        const bool isKnown = container == SF_FORMAT_WAV || container == SF_FORMAT_WAVEX ||
                             container == SF_FORMAT_MPEG ||
                             (container == SF_FORMAT_OGG && encoding == SF_FORMAT_VORBIS);
        return _file && isKnown && _info.channels <= kStereo && _info.samplerate >= kLowestRate &&
               _info.samplerate <= kHighestRate;
    }
    int channels() const { return _info.channels; }
    int sampleRate() const { return _info.samplerate; }

    /// Empty at the end.
    std::span<const float> next() {
        const auto frames = sf_readf_float(_file.get(), _samples.data(), kFramesAtOnce);
        return std::span(_samples).first(frames * _info.channels);
    }

private:
    struct Closer {
        void operator()(SNDFILE* file) const { sf_close(file); }
    };

    static sf_count_t size(void* self) { return std::ssize(static_cast<Reader*>(self)->_bytes); }
    static sf_count_t tell(void* self) { return static_cast<Reader*>(self)->_at; }
    static sf_count_t seek(sf_count_t offset, int from, void* self) {
        const sf_count_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? tell(self) : size(self);
        return static_cast<Reader*>(self)->_at = std::clamp<sf_count_t>(start + offset, 0, size(self));
    }
    static sf_count_t read(void* target, sf_count_t count, void* self) {
        auto& reader = *static_cast<Reader*>(self);
        count = std::min(count, size(self) - reader._at);
        std::copy_n(reader._bytes.begin() + reader._at, count, static_cast<std::uint8_t*>(target));
        reader._at += count;
        return count;
    }

    std::span<const std::uint8_t> _bytes;
    sf_count_t _at = 0;
    SF_INFO _info{};
    std::unique_ptr<SNDFILE, Closer> _file;
    std::array<float, kFramesAtOnce * kStereo> _samples;
};

std::int16_t toWholeNumber(float sample) {
    constexpr float kFullScale = 32768;
    return static_cast<std::int16_t>(std::clamp(std::lrint(sample * kFullScale), -32768L, 32767L));
}

} // namespace

bool isReadable(std::span<const std::uint8_t> file) {
    return Reader(file).isReadable();
}

std::vector<std::int16_t> decode(std::span<const std::uint8_t> file, int sampleRate) {
    Reader reader(file);
    if (!reader.isReadable())
        return {};
    const std::unique_ptr<SDL_AudioStream, decltype(&SDL_FreeAudioStream)> resampler(
        SDL_NewAudioStream(AUDIO_F32SYS, reader.channels(), reader.sampleRate(), AUDIO_F32SYS, kStereo, sampleRate),
        SDL_FreeAudioStream);

    std::vector<std::int16_t> result;
    const auto takeResampled = [&] {
        std::vector<float> samples(std::max(SDL_AudioStreamAvailable(resampler.get()), 0) / sizeof(float));
        SDL_AudioStreamGet(resampler.get(), samples.data(), static_cast<int>(samples.size() * sizeof(float)));
        result.resize(result.size() + samples.size());
        std::transform(samples.begin(), samples.end(), result.end() - std::ssize(samples), toWholeNumber);
    };
    // What a header says about the length may be wrong, so the samples themselves are counted.
    for (auto samples = reader.next(); !samples.empty(); samples = reader.next()) {
        SDL_AudioStreamPut(resampler.get(), samples.data(), static_cast<int>(samples.size_bytes()));
        takeResampled();
        if (result.size() > std::size_t(kMostSeconds) * kStereo * sampleRate)
            return {};
    }
    SDL_AudioStreamFlush(resampler.get());
    takeResampled();
    return result;
}

} // namespace engine::soundFile
