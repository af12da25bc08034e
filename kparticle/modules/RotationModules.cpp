/*
 * Spins particles by a curve over their age or over their speed. The two Update methods share
 * addSpin, which adds to the rotational speed of the step, so modules can stack and the speed must
 * have been cleared before. UpdateProcedural goes round that and adds the finished angle to the
 * rotation.
 */
#include "kparticle/modules/RotationModules.h"

#include "kparticle/math/Rand.h"
#include "kparticle/modules/CurveSampler.h"
#include "kparticle/modules/SpeedMapping.h"

namespace KKP {
namespace {

constexpr uint32_t kRotationSeed = 1793934638;
constexpr uint32_t kRotationBySpeedSeed = -557535583;

// `placeOf` maps a particle's index to its place on the curve, which is all that differs between
// the two modules besides the seed offset.
void addSpin(const MinMaxCurve& curve, uint32_t seedOffset, ParticleSystemParticles& set, size_t first, size_t end,
             auto placeOf) {
    if (!set.usesRotationalSpeed)
        return;
    withSampler(curve, [&](auto sample) {
        for (size_t i = first; i < end; ++i)
            set.rotationalSpeed[i] += sample(placeOf(i), Random01(set.randomSeed[i] + seedOffset));
    });
}

} // namespace

void RotationModule::Update(ParticleSystemParticles& set, size_t first, size_t end) const {
    addSpin(curve, kRotationSeed, set, first, end, [&](size_t i) { return set.age(i); });
}

void RotationModule::UpdateProcedural(ParticleSystemParticles& set) const {
    withPolynomials(curve, [&](auto pair) {
        pair.Integrate();
        for (size_t i = 0; i < set.array_size(); ++i) {
            const float weight = Random01(set.randomSeed[i] + kRotationSeed);
            // The integral runs over age as a share of life, hence the lifetime. For a constant 90
            // degrees a second, a lifetime of 2 and an age of 0.5, it is 45 * 2 = 90 degrees after
            // one second.
            set.rotation[i] += set.startLifetime[i] * pair.EvaluateIntegrated(set.age(i), weight);
        }
    });
}

void RotationBySpeedModule::Update(const ParticleSystemReadOnlyState& readOnly, ParticleSystemParticles& set,
                                   size_t first, size_t end) const {
    const SpeedMapping placeOf(range, readOnly.globalScale);
    addSpin(curve, kRotationBySpeedSeed, set, first, end, [&](size_t i) { return placeOf(set.totalVelocity(i)); });
}

void RotationBySpeedModule::CheckConsistency() {
    // Raises the upper end when the range is empty or reversed: 3 to 1 becomes 3 to just above 3.
    range.y = std::max(range.y, range.x + kNarrowestSpeedRange);
}

} // namespace KKP
