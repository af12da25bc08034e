#pragma once

#include "kparticle/math/Colors.h"

#include <array>

namespace KKP {

/// A gradient with its colour and alpha keys merged, so that one search and one blend give all four channels.
struct OptimizedGradient {
    static constexpr int kMostKeys = 16;

    std::array<Color4B, kMostKeys> colors;
    /// Strictly ascending.
    std::array<uint32_t, kMostKeys> times;
    /// 2^24 over the time since the key before, rounded up.
    std::array<uint32_t, kMostKeys> reciprocalSpans;
    int keyCount = 0;

    /// White with fewer than two keys.
    Color4B Evaluate(float t) const {
        if (keyCount < 2)
            return kWhite;
        const uint32_t time = std::min(std::max(toGradientTime(t), times[0]), times[keyCount - 1]);
        // Counted rather than searched: neighbouring particles are of unrelated ages, so no branch could be foreseen.
        int next = 1;
        for (int key = 1; key + 1 < keyCount; ++key)
            next += times[key] < time;
        return Blend(colors[next - 1], colors[next], ((time - times[next - 1]) * reciprocalSpans[next]) >> 16);
    }
};

struct OptimizedMinMaxGradient {
    OptimizedGradient max;
    OptimizedGradient min;
};

inline Color4B EvaluateRandomGradient(const OptimizedMinMaxGradient& pair, float t, uint32_t weight) {
    return Blend(pair.min.Evaluate(t), pair.max.Evaluate(t), weight);
}

} // namespace KKP
