#pragma once

#include "kparticle/math/MinMaxGradient.h"
#include "kparticle/math/Rand.h"
#include "kparticle/modules/ParticleSystemModule.h"

namespace KKP {

/// Gives new particles their start values, and all particles their gravity. Always enabled.
class InitialModule : public ParticleSystemModule {
public:
    /// All read at the moment of the cycle in which a particle is born.
    MinMaxCurve startLifetime;
    MinMaxCurve startSpeed;
    MinMaxGradient startColor;
    MinMaxCurve startSize;
    MinMaxCurve startRotation;
    /// 1 is 9.8 units a second squared.
    float gravityModifier = 0;
    /// The share of the emitter's velocity that particles take along.
    float inheritVelocity = 0;
    int maxNumParticles = 1000;

    InitialModule() { enabled = true; }

    void ResetSeed(const ParticleSystemReadOnlyState& readOnly) { _random = Rand(readOnly.takeSeed()); }
    Rand& GetRandom() { return _random; }
    void SetInheritedParams(const SubEmitterInheritValues& values) { _inherited = values; }

    /// Particles from `first` on start at the emitter with speed 1 along its z axis.
    void Start(const ParticleSystemReadOnlyState& readOnly, ParticleSystemParticles& set, const Mat4& emitter,
               size_t first, float cycleTime);
    /// Once the shape has given particle `i` its direction.
    void applyStartSpeed(const ParticleSystemReadOnlyState& readOnly, ParticleSystemParticles& set, size_t i,
                         float cycleTime) const;
    /// Appends those particles of the replay that are still alive, as they were born.
    void GenerateProcedural(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                            ParticleSystemParticles& set, const ParticleSystemEmitReplay& replay);

    /// Comes first in each step, since it clears what the other modules add to.
    void Update(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                ParticleSystemParticles& set, size_t first, size_t end, float dt) const;
    Vec3 GetGravity(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state) const;

    void CheckConsistency();
    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        enabled = true;
        transfer.Transfer(startLifetime, "startLifetime");
        transfer.Transfer(startSpeed, "startSpeed");
        transfer.Transfer(startColor, "startColor");
        transfer.Transfer(startSize, "startSize");
        transfer.Transfer(startRotation, "startRotation");
        transfer.Transfer(gravityModifier, "gravityModifier");
        transfer.Transfer(inheritVelocity, "inheritVelocity");
        transfer.Transfer(maxNumParticles, "maxNumParticles");
    }

private:
    /// One draw decides all of a particle but its seed.
    ParticleSystemParticle drawParticle(const ParticleSystemReadOnlyState& readOnly, const Mat4& emitter,
                                        float curveTime);

    Rand _random;
    SubEmitterInheritValues _inherited;
};

} // namespace KKP
