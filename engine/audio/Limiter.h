#pragma once

#include <cstdint>
#include <span>

namespace engine {

/// Amplifies a stereo mix, and turns it down for a moment wherever it would clip.
class Limiter {
public:
    Limiter(float gain, int sampleRate);

    /// Left and right in turn.
    void apply(std::span<std::int16_t> samples);

private:
    float _fullGain;
    float _gain;
    float _recovery; ///< The share of the lost gain that each frame gives back.
};

} // namespace engine
