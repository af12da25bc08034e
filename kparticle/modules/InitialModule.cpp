/*
 * Creates particles with their start values and begins each step with gravity. For a new particle,
 * Start sets a velocity of length 1, the shape may then turn it, and applyStartSpeed multiplies it
 * by the speed, so that order matters. GenerateProcedural instead rebuilds the particles of an
 * earlier emission and leaves out those that have died since. Lifetime, size, rotation and colour
 * come from the module's own generator, but the speed comes from the particle's seed.
 */
#include "kparticle/modules/InitialModule.h"

#include "kparticle/math/Affine.h"

namespace KKP {
namespace {

constexpr uint32_t kSpeedSeed = 0x96AA4DE3;
constexpr float kGravity = -9.8f;

} // namespace

ParticleSystemParticle InitialModule::drawParticle(const ParticleSystemReadOnlyState& readOnly, const Mat4& emitter,
                                                   float curveTime) {
    // Since one number weighs all the curves, the random values go together: where both curves are
    // random between two bounds, a particle near its longest lifetime is also near its largest
    // size.
    const uint32_t draw = _random.Get();
    const float weight = Rand::ToFloat(draw);
    const float lifetime = _inherited.lifetime * atLeast(Evaluate(startLifetime, curveTime, weight), 0);
    return {.position = translationOf(emitter),
            .velocity = Matrix3x3f(emitter).z,
            .rotation = _inherited.rotation + Evaluate(startRotation, curveTime, weight),
            .size = _inherited.size * (atLeast(Evaluate(startSize, curveTime, weight), 0) * readOnly.GetRenderScale()),
            .color = modulated(startColor.Evaluate(curveTime, Rand::ToByte(draw)), _inherited.color),
            .remainingLifetime = lifetime,
            .startLifetime = lifetime};
}

void InitialModule::Start(const ParticleSystemReadOnlyState& readOnly, ParticleSystemParticles& set,
                          const Mat4& emitter, size_t first, float cycleTime) {
    // A finite inherited duration takes the place of the cycle time and is used as the place on
    // the curves directly, without dividing by the cycle length.
    const float curveTime =
        std::isfinite(_inherited.duration) ? _inherited.duration : cycleTime / readOnly.cycleLength();
    for (size_t i = first; i < set.array_size(); ++i) {
        ParticleSystemParticle particle = drawParticle(readOnly, emitter, curveTime);
        particle.randomSeed = _random.Get();
        set.set(i, particle);
    }
}

// Must run once per particle, because it multiplies the velocity already there. The random weight
// comes from the seed, so the generator does not advance.
void InitialModule::applyStartSpeed(const ParticleSystemReadOnlyState& readOnly, ParticleSystemParticles& set, size_t i,
                                    float cycleTime) const {
    const float speed =
        Evaluate(startSpeed, cycleTime / readOnly.cycleLength(), Random01(set.randomSeed[i] + kSpeedSeed));
    set.velocity[i] = scaled(set.velocity[i] * speed, readOnly.globalScale);
}

void InitialModule::GenerateProcedural(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                                       ParticleSystemParticles& set, const ParticleSystemEmitReplay& replay) {
    const Mat4 emitter = state.emitterMatrix(readOnly);
    for (size_t i = 0; i < replay.count.total; ++i) {
        ParticleSystemParticle particle = drawParticle(readOnly, emitter, replay.time / readOnly.cycleLength());
        // A particle with a lifetime of 2 that was born 2.5 seconds ago ends at -0.5 and is
        // skipped. One that ends at exactly 0 is still added.
        particle.remainingLifetime -= replay.ageOf(i);
        if (particle.remainingLifetime < 0)
            continue;
        particle.randomSeed = _random.Get();
        set.AddParticle(particle);
    }
}

void InitialModule::Update(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                           ParticleSystemParticles& set, size_t first, size_t end, float dt) const {
    // A gain shorter than about 0.0001 is not worth the loop. The clearing below must happen even
    // then, or the last step's additions would pile up.
    if (const Vec3 gain = GetGravity(readOnly, state) * dt; dot(gain, gain) >= 9.99999e-9f) {
        for (size_t i = first; i < end; ++i)
            set.velocity[i] += gain;
    }
    std::fill_n(set.addedVelocity.data() + first, end - first, Vec3{});
    if (set.usesRotationalSpeed)
        std::fill_n(set.rotationalSpeed.data() + first, end - first, 0.0f);
}

Vec3 InitialModule::GetGravity(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state) const {
    const Vec3 gravity{0, kGravity * readOnly.globalScale.y * gravityModifier, 0};
    // Velocities in local space need gravity in the same space, so that it still points down in
    // the world when the emitter is tilted. The 3x3 part leaves out the translation, which must
    // not affect a direction.
    return readOnly.useLocalSpace ? Matrix3x3f(state.worldToLocal) * gravity : gravity;
}

void InitialModule::CheckConsistency() {
    startLifetime.limitScalar(0.05f, 100000);
    startSize.limitScalar(0, kInfinity);
    maxNumParticles = std::max(maxNumParticles, 0);
}

} // namespace KKP
