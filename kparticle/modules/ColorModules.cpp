/*
 * Multiplies the colours of a frame by a gradient, read at each particle's age or at the place its
 * speed takes within a range. Both Update methods supply only that place and share `tint`, which
 * works in batches. The UpdateSingle methods do the same for one particle and ask the gradient
 * directly. Colours are changed in place, so the tints of both modules build up.
 */
#include "kparticle/modules/ColorModules.h"

#include "kparticle/math/Rand.h"
#include "kparticle/modules/SpeedMapping.h"

namespace KKP {
namespace {

// Separate offsets give a particle unrelated weights in the two modules. Update and UpdateSingle
// must use the same offset, or a particle would get a different random colour from each.
constexpr uint32_t kColorSeed = 1494990940;
constexpr uint32_t kColorBySpeedSeed = 1089181156;

uint32_t weightOf(uint32_t seed) {
    return Rand::ToByte(Rand(seed).Get());
}

/// Tints each colour with the gradient at `placeOf` its particle.
void tint(const MinMaxGradient& gradient, uint32_t seedOffset, const ParticleSystemParticles& set, Color4B* colors,
          size_t first, size_t end, auto placeOf) {
    // Seeds, places and colours share one index, so `colors` must start at particle 0 and not at
    // `first`.
    const uint32_t* const seeds = set.randomSeed.data();
    // Takes the evaluation as a parameter, so the kind of gradient is settled once below and not
    // asked again for each particle.
    const auto tintEach = [&](auto colorAt) {
        // In three passes, since the first and the last can do several particles at once.
        constexpr size_t kBatch = 128;
        float places[kBatch];
        Color4B tints[kBatch];
        for (size_t start = first; start < end; start += kBatch) {
            // The last batch may be shorter: 300 particles run as 128, 128 and 44.
            const size_t count = std::min(kBatch, end - start);
            for (size_t k = 0; k < count; ++k)
                places[k] = placeOf(start + k);
            for (size_t k = 0; k < count; ++k)
                tints[k] = colorAt(places[k], weightOf(seeds[start + k] + seedOffset));
            for (size_t k = 0; k < count; ++k)
                colors[start + k] = modulated(colors[start + k], tints[k]);
        }
    };
    OptimizedMinMaxGradient optimized;
    gradient.InitializeOptimized(optimized);
    // A single gradient needs no random weight, so the weight is ignored here. States other than
    // these two go through the gradient's own Evaluate.
    if (gradient.minMaxState == MinMaxGradient::State::Gradient)
        tintEach([&](float t, uint32_t) { return optimized.max.Evaluate(t); });
    else if (gradient.minMaxState == MinMaxGradient::State::BetweenGradients)
        tintEach([&](float t, uint32_t weight) { return EvaluateRandomGradient(optimized, t, weight); });
    else
        tintEach([&](float t, uint32_t weight) { return gradient.Evaluate(t, weight); });
}

} // namespace

void ColorModule::Update(const ParticleSystemParticles& set, Color4B* colors, size_t first, size_t end) const {
    const float* const lifetimes = set.startLifetime.data();
    const float* const remaining = set.remainingLifetime.data();
    tint(gradient, kColorSeed, set, colors, first, end,
         [=](size_t i) { return normalizedAge(lifetimes[i], remaining[i]); });
}

void ColorModule::UpdateSingle(const ParticleSystemParticle& particle, Color4B& color) const {
    color = modulated(color, gradient.Evaluate(particle.age(), weightOf(particle.randomSeed + kColorSeed)));
}

void ColorBySpeedModule::Update(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemParticles& set,
                                Color4B* colors, size_t first, size_t end) const {
    // Built once for the whole run, since the range and the global scale are the same for all its
    // particles.
    const SpeedMapping placeOf(range, readOnly.globalScale);
    tint(gradient, kColorBySpeedSeed, set, colors, first, end, [&](size_t i) { return placeOf(set.totalVelocity(i)); });
}

void ColorBySpeedModule::UpdateSingle(const ParticleSystemReadOnlyState& readOnly,
                                      const ParticleSystemParticle& particle, Color4B& color) const {
    const float place = SpeedMapping(range, readOnly.globalScale)(particle.totalVelocity());
    color = modulated(color, gradient.Evaluate(place, weightOf(particle.randomSeed + kColorBySpeedSeed)));
}

void ColorBySpeedModule::CheckConsistency() {
    // The lower speed gives way and the upper one stays, so equal or reversed ends become a narrow
    // range just below range.y.
    range.x = std::min(range.x, range.y - kNarrowestSpeedRange);
}

} // namespace KKP
