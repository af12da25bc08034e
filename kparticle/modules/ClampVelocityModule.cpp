/*
 * Slows particles in two passes: first toward a limit, by axis or by speed, then by drag, which
 * therefore sees the velocity already limited. Each pass judges the total velocity and then
 * subtracts the added part, so that `velocity` plus the added part comes to the slowed result.
 */
#include "kparticle/modules/ClampVelocityModule.h"

#include "kparticle/math/Rand.h"

namespace KKP {
namespace {

// The offsets keep the draws for limit and drag apart. Since a particle's seed is fixed, it gets
// the same weights in every frame.
constexpr uint32_t kLimitSeed = 322376503;
constexpr uint32_t kDragSeed = 1395069491;
constexpr float kDampingsASecond = 30;

float damped(float value, float limit, float share) {
    const float amount = std::abs(value);
    // The excess shrinks by the share and the sign is kept: -10 with limit 4 and share 0.5 becomes
    // -7.
    return amount > limit ? (value < 0 ? -1.0f : 1.0f) * LerpV(amount, limit, share) : value;
}

float crossSection(float size) {
    const double radius = size * 0.5f;
    return static_cast<float>(std::numbers::pi * radius * radius);
}

} // namespace

void ClampVelocityModule::Update(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                                 ParticleSystemParticles& set, size_t first, size_t end, float dt) const {
    if (dampen > 0) {
        // The power makes the result independent of the frame rate. With dampen 0.5, one step of
        // 1/30 s leaves half the excess, and so do two of 1/60 s, each leaving about 0.707. A dt
        // of 0 gives share 0, even with dampen 1.
        const float share = 1 - std::pow(atLeast(1 - dampen, 0), kDampingsASecond * dt);
        if (separateAxis)
            limitAxes(readOnly, state, set, first, end, share);
        else
            limitSpeed(readOnly.globalScale, set, first, end, share);
    }
    if (drag.scalar != 0)
        applyDrag(set, first, end, dt);
}

void ClampVelocityModule::limitAxes(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                                    ParticleSystemParticles& set, size_t first, size_t end, float share) const {
    const auto [toSimulation, toModule] = GetTransformationMatrices(readOnly, state, inWorldSpace);
    const Vec3 scale = readOnly.globalScale;
    const auto mode =
        chooseEvalMode(x.minMaxState == MinMaxCurveState::Scalar, allOptimized(), hasTwoEnds(x.minMaxState));
    withVectorSampler(mode, [&](auto sample) {
        for (size_t i = first; i < end; ++i) {
            const Vec3 limit = scaled(sample(set.age(i), Rand(set.randomSeed[i] + kLimitSeed).GetVector()), scale);
            const Vec3 v = toModule * set.totalVelocity(i);
            const Vec3 limited{damped(v.x, limit.x, share), damped(v.y, limit.y, share), damped(v.z, limit.z, share)};
            set.velocity[i] = toSimulation * limited - set.addedVelocity[i];
        }
    });
}

void ClampVelocityModule::limitSpeed(Vec3 scale, ParticleSystemParticles& set, size_t first, size_t end,
                                     float share) const {
    withSampler(magnitude, [&](auto sample) {
        for (size_t i = first; i < end; ++i) {
            const float limit = sample(set.age(i), Random01(set.randomSeed[i] + kLimitSeed));
            // The limit is meant for unscaled speed, so the scale is divided out here and
            // multiplied back below. At scale 2, a speed of 20 counts as 10; limit 4 with share 1
            // then yields 8.
            const Vec3 v = unscaled(set.totalVelocity(i), scale);
            set.velocity[i] = scaled(normalized(v) * damped(v.length(), limit, share), scale) - set.addedVelocity[i];
        }
    });
}

void ClampVelocityModule::applyDrag(ParticleSystemParticles& set, size_t first, size_t end, float dt) const {
    withSampler(drag, [&](auto sample) {
        for (size_t i = first; i < end; ++i) {
            const Vec3 v = set.totalVelocity(i);
            const float speed = v.length();
            const float loss = sample(set.age(i), Random01(set.randomSeed[i] + kDragSeed)) *
                               (multiplyDragByParticleSize ? crossSection(set.size[i]) : 1) *
                               (multiplyDragByParticleVelocity ? speed * speed : 1);
            // Held at 0 so that strong drag stops a particle instead of reversing it. Speed 3,
            // drag 2 and dt 0.1 with the velocity factor lose 0.1 * 2 * 9 = 1.8, leaving 1.2.
            set.velocity[i] = normalized(v) * atLeast(speed - dt * loss, 0) - set.addedVelocity[i];
        }
    });
}

void ClampVelocityModule::CheckConsistency() {
    // A dampen that is no number becomes 0, which turns the limit off.
    dampen = within(dampen, 0, 1);
    // Limits are compared with absolute values, so a negative one could flip a particle's
    // direction.
    for (MinMaxCurve* limit : {&x, &y, &z, &magnitude})
        limit->limitScalar(0, kInfinity);
    drag.limitScalar(0, 100000);
}

} // namespace KKP
