/*
 * Applies acceleration curves in two ways. Update adds one step's gain to the velocities, while
 * UpdateProcedural adds the integrals since birth to position and velocity at once. Both read the
 * curves by a particle's age and derive its weights from its seed, except when Update draws fresh
 * ones for each particle and step.
 */
#include "kparticle/modules/ForceModule.h"

namespace KKP {
namespace {

constexpr uint32_t kForceSeed = 306581307;

// The same seed gives the same weights in each step, so none need storing. The offset keeps them
// apart from what other modules draw from that seed.
Vec3 weightsOf(const ParticleSystemParticles& set, size_t i) {
    return Rand(set.randomSeed[i] + kForceSeed).GetVector();
}

} // namespace

void ForceModule::Update(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                         ParticleSystemParticles& set, size_t first, size_t end, float dt) {
    const Matrix3x3f turnAndScale = GetTransformationMatrix(readOnly, state, inWorldSpace).Scale(readOnly.globalScale);
    const auto accelerate = [&](auto forceOn) {
        for (size_t i = first; i < end; ++i)
            set.velocity[i] += turnAndScale * forceOn(i) * dt;
    };
    if (randomizePerFrame)
        return accelerate([&](size_t i) { return evaluate(set.age(i), _random.GetVector()); });
    withVectorSampler(
        evalMode(), [&](auto sample) { accelerate([&](size_t i) { return sample(set.age(i), weightsOf(set, i)); }); });
}

void ForceModule::UpdateProcedural(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                                   ParticleSystemParticles& set) const {
    const Matrix3x3f turn = GetTransformationMatrix(readOnly, state, inWorldSpace);
    withIntegrals([&](auto integral, auto doubleIntegral) {
        for (size_t i = 0; i < set.array_size(); ++i) {
            const Vec3 weights = weightsOf(set, i);
            const float lifetime = set.startLifetime[i];
            // Age is a share of the lifetime, so each integration over it needs one factor of
            // lifetime. A constant force of 2 over a whole life of 3 seconds integrates twice to
            // 1, and 1 * 9 is the way travelled.
            set.position[i] += turn * (doubleIntegral(set.age(i), weights) * (lifetime * lifetime));
            set.velocity[i] += turn * (integral(set.age(i), weights) * lifetime);
        }
    });
}

Box ForceModule::CalculateProceduralBounds(const Mat4& localToWorld, float lifetime) const {
    return boundsOf(&MinMaxCurve::FindMinMaxDoubleIntegrated, lifetime * lifetime, localToWorld);
}

} // namespace KKP
