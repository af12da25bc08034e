/*
 * Turns a decoder's floats at the file's own rate into 16-bit stereo at the caller's rate, by way
 * of an SDL audio stream. read() takes what the resampler has ready and, when that is nothing,
 * feeds it the next piece of the file. _framesFed and _samplesTaken count what went in and came
 * out; together they cut off the silence that pushes out the last samples. isReadable() must be
 * true before rewind() or read(), which use decoder and resampler unchecked.
 */
#include "engine/audio/SoundFile.h"

#include "engine/audio/SoundDecoder.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <cmath>

namespace engine {
namespace {

constexpr int kLowestRate = 8000;
constexpr int kHighestRate = 192000;
constexpr int kStereo = 2;
constexpr int kMostSeconds = 180;
constexpr int kFramesAtOnce = 4096;

std::int16_t toWholeNumber(float sample) {
    constexpr float kFullScale = 32768;
    // Full scale has no positive counterpart in 16 bits: 1.0 becomes 32768 and is cut to 32767,
    // while -1.0 fits as -32768.
    return static_cast<std::int16_t>(std::clamp(std::lrint(sample * kFullScale), -32768L, 32767L));
}

} // namespace

SoundFile::SoundFile(std::span<const std::uint8_t> bytes, int sampleRate)
    : _sampleRate(sampleRate), _decoder(SoundDecoder::open(bytes)), _resampler(nullptr, SDL_FreeAudioStream) {
    if (_decoder && _decoder->sampleRate() >= kLowestRate && _decoder->sampleRate() <= kHighestRate)
        _resampler.reset(SDL_NewAudioStream(AUDIO_F32SYS, static_cast<Uint8>(_decoder->channels()),
                                            _decoder->sampleRate(), AUDIO_F32SYS, kStereo, sampleRate));
}

SoundFile::~SoundFile() = default;

bool SoundFile::isReadable() const {
    return _resampler != nullptr;
}

void SoundFile::rewind() {
    _decoder->rewind();
    SDL_AudioStreamClear(_resampler.get());
    // The counts must restart along with the cleared stream, or dueSamples() would describe sound
    // that is gone.
    _framesFed = _samplesTaken = 0;
}

std::size_t SoundFile::read(std::span<std::int16_t> samples, bool loops) {
    std::size_t count = 0;
    while (count < samples.size()) {
        const std::size_t taken = takeResampled(samples.subspan(count));
        count += taken;
        if (taken == 0 && !feedResampler(loops))
            break;
    }
    return count;
}

std::vector<std::int16_t> SoundFile::readAll() {
    // Samples are added in parts of 8192 until a part comes back short. At 44100 Hz, holding more
    // than 180 * 2 * 44100 = 15876000 samples ends the loop with an empty result.
    constexpr std::size_t kPart = kFramesAtOnce * kStereo;
    std::vector<std::int16_t> samples;
    // What a header says about the length may be wrong, so the samples themselves are counted.
    while (isReadable() && samples.size() <= std::size_t(kMostSeconds) * kStereo * _sampleRate) {
        const std::size_t start = samples.size();
        samples.resize(start + kPart);
        const std::size_t count = read(std::span(samples).subspan(start), false);
        if (count < kPart) {
            samples.resize(start + count);
            return samples;
        }
    }
    return {};
}

/// What the samples of the file so far become at the other rate.
std::uint64_t SoundFile::dueSamples() const {
    // Computed from the total, so that rounding does not add up from piece to piece: 4096 frames
    // at 22050 Hz are due as 8192 frames, or 16384 samples, at 44100 Hz.
    const double frames = static_cast<double>(_framesFed) * _sampleRate / _decoder->sampleRate();
    return static_cast<std::uint64_t>(std::llround(frames)) * kStereo;
}

std::size_t SoundFile::takeResampled(std::span<std::int16_t> samples) {
    std::array<float, 1024> part;
    // The unsigned difference cannot wrap: no more than what is due is ever taken, and that only
    // grows until rewind() clears both counts.
    const std::size_t wanted = std::min<std::uint64_t>({samples.size(), part.size(), dueSamples() - _samplesTaken});
    const int bytes = SDL_AudioStreamGet(_resampler.get(), part.data(), static_cast<int>(wanted * sizeof(float)));
    const std::size_t taken = static_cast<std::size_t>(std::max(bytes, 0)) / sizeof(float);
    std::transform(part.begin(), part.begin() + taken, samples.begin(), toWholeNumber);
    _samplesTaken += taken;
    return taken;
}

/// False when nothing is left to come out. The resampler holds back its last samples until others follow, at the end
/// silence.
bool SoundFile::feedResampler(bool loops) {
    static constexpr std::array<float, kFramesAtOnce * kStereo> kSilence{};
    std::span<const float> samples = _decoder->next();
    // The resampler is not cleared here, so a loop's first samples follow its last without a gap.
    if (samples.empty() && loops && _decoder->rewind())
        samples = _decoder->next();
    // Counted before silence takes the place of an empty piece, so padding never raises what is
    // due.
    _framesFed += samples.size() / _decoder->channels();
    if (samples.empty()) {
        if (_samplesTaken == dueSamples())
            return false;
        samples = std::span(kSilence).first(kFramesAtOnce * _decoder->channels());
    }
    return SDL_AudioStreamPut(_resampler.get(), samples.data(), static_cast<int>(samples.size_bytes())) == 0;
}

} // namespace engine
