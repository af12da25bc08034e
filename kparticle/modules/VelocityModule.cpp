/*
 * Adds a velocity read from curves over a particle's age, by two routes. `Update` adds it for one
 * step and leaves the moving to the caller, while `UpdateProcedural` also adds the distance
 * covered since birth, and so must run once on freshly made positions. Both draw the same random
 * weights from a particle's seed.
 */
#include "kparticle/modules/VelocityModule.h"

#include "kparticle/math/Rand.h"

namespace KKP {
namespace {

constexpr uint32_t kVelocitySeed = -520366028;

Vec3 weightsOf(const ParticleSystemParticles& set, size_t i) {
    return Rand(set.randomSeed[i] + kVelocitySeed).GetVector();
}

} // namespace

void VelocityModule::Update(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                            ParticleSystemParticles& set, size_t first, size_t end) const {
    const Matrix3x3f turnAndScale = GetTransformationMatrix(readOnly, state, inWorldSpace).Scale(readOnly.globalScale);
    withVectorSampler(evalMode(), [&](auto sample) {
        for (size_t i = first; i < end; ++i)
            set.addedVelocity[i] += turnAndScale * sample(set.age(i), weightsOf(set, i));
    });
}

void VelocityModule::UpdateProcedural(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                                      ParticleSystemParticles& set) const {
    const Matrix3x3f turn = GetTransformationMatrix(readOnly, state, inWorldSpace);
    withIntegrals([&](auto integral, auto) {
        for (size_t i = 0; i < set.array_size(); ++i) {
            const Vec3 weights = weightsOf(set, i);
            // The integral runs over an age from 0 to 1, so the lifetime turns it into distance: a
            // constant speed of 2 over half of 4 seconds gives 1 * 4 = 4.
            set.position[i] += turn * (integral(set.age(i), weights) * set.startLifetime[i]);
            set.addedVelocity[i] += turn * scaled(evaluate(set.age(i), weights), readOnly.globalScale);
        }
    });
}

Box VelocityModule::CalculateProceduralBounds(const Mat4& localToWorld, float lifetime) const {
    return boundsOf(&MinMaxCurve::FindMinMaxIntegrated, lifetime, localToWorld);
}

} // namespace KKP
