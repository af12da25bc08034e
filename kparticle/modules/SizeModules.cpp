/*
 * Scales sizes by a curve over a particle's age or over its speed. The results go into sizes that
 * the caller owns, while the particles are only read, so the caller must fill in the starting
 * sizes anew for each frame or the factors would pile up. Each module has a form for a range and
 * one for a single particle.
 */
#include "kparticle/modules/SizeModules.h"

#include "kparticle/math/Rand.h"
#include "kparticle/modules/CurveSampler.h"
#include "kparticle/modules/SpeedMapping.h"

namespace KKP {
namespace {

constexpr uint32_t kSizeSeed = -1926462415;
constexpr uint32_t kSizeBySpeedSeed = -209354897;

// A curve that dips below zero gives size 0 rather than a mirrored particle.
float factorAt(const auto& sample, float place, uint32_t seed) {
    return atLeast(sample(place, Random01(seed)), 0);
}

} // namespace

// `sizes` is indexed like the set and not from `first`, so it must reach up to `end`.
void SizeModule::Update(const ParticleSystemParticles& set, float* sizes, size_t first, size_t end) const {
    withSampler(curve, [&](auto sample) {
        for (size_t i = first; i < end; ++i)
            sizes[i] *= factorAt(sample, set.age(i), set.randomSeed[i] + kSizeSeed);
    });
}

void SizeModule::UpdateSingle(const ParticleSystemParticle& particle, float& size) const {
    // Uses the same seed offset as Update, so a particle gets the same random weight either way.
    withSampler(curve, [&](auto sample) { size *= factorAt(sample, particle.age(), particle.randomSeed + kSizeSeed); });
}

void SizeBySpeedModule::Update(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemParticles& set,
                               float* sizes, size_t first, size_t end) const {
    // The mapping depends only on the range and the scale, so one serves all particles.
    const SpeedMapping placeOf(range, readOnly.globalScale);
    withSampler(curve, [&](auto sample) {
        for (size_t i = first; i < end; ++i)
            sizes[i] *= factorAt(sample, placeOf(set.totalVelocity(i)), set.randomSeed[i] + kSizeBySpeedSeed);
    });
}

void SizeBySpeedModule::UpdateSingle(const ParticleSystemReadOnlyState& readOnly,
                                     const ParticleSystemParticle& particle, float& size) const {
    const float place = SpeedMapping(range, readOnly.globalScale)(particle.totalVelocity());
    withSampler(curve, [&](auto sample) { size *= factorAt(sample, place, particle.randomSeed + kSizeBySpeedSeed); });
}

void SizeBySpeedModule::CheckConsistency() {
    // Lowers the lower end, where the rotation module raises the upper one: 3 to 1 becomes just
    // below 1 to 1.
    range.x = std::min(range.x, range.y - kNarrowestSpeedRange);
}

} // namespace KKP
