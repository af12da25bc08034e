#include "engine/audio/Limiter.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

/// A decibel below full scale.
constexpr float kCeiling = 29200;
/// Long against the lowest notes, whose waves would be bent otherwise.
constexpr float kRecoverySeconds = 0.15f;

} // namespace

Limiter::Limiter(float gain, int sampleRate)
    : _fullGain(gain), _gain(gain), _recovery(1 / (kRecoverySeconds * sampleRate)) {}

void Limiter::apply(std::span<std::int16_t> samples) {
    for (std::size_t i = 0; i + 1 < samples.size(); i += 2) {
        const auto frame = samples.subspan(i, 2);
        const float peak = std::max({std::abs(frame[0]), std::abs(frame[1]), 1});
        _gain = std::min(std::lerp(_gain, _fullGain, _recovery), kCeiling / peak);
        for (std::int16_t& sample : frame)
            sample = static_cast<std::int16_t>(std::lround(sample * _gain));
    }
}

} // namespace engine
