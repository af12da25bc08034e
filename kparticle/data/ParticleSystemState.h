#pragma once

#include "kparticle/data/ParticleSystemParticles.h"
#include "kparticle/data/ParticleSystemReadOnlyState.h"
#include "kparticle/data/SubEmitterEmitCommand.h"
#include "kparticle/math/Matrix3x3f.h"

namespace KKP {

/// All that changes in a system while it runs, but its particles.
struct ParticleSystemState {
    /// Scaled time that no sub-step has simulated yet.
    float pendingTime = 0;
    float delayRemaining = 0;
    /// Seconds since the cycle began.
    float cycleTime = 0;

    bool playing = false;
    bool emissionStopped = false;
    /// Driven by its parent, for good.
    bool isSubEmitter = false;
    /// Sub-emissions wait in the command buffer. The manager clears this before each frame.
    bool deferSubEmission = false;
    bool supportsProcedural = true;
    bool proceduralInvalid = false;
    bool culled = false;

    /// Translation and rotation; the scale is `emitterScale`.
    Mat4 localToWorld;
    Mat4 worldToLocal;
    Vec3 emitterVelocity;
    Vec3 emitterScale{1, 1, 1};
    /// In the space of the simulation.
    Box bounds;

    /// By ParticleSystemSubType, from the first phase of a frame to the third.
    std::array<std::vector<ParticleSystemSubEmitterData>, 3> subEmitters;
    ParticleSystemSubEmitCmdBuffer subEmitterCommands;
    std::vector<ParticleSystemEmitReplay> emitReplays;
    ParticleSystemEmissionState emissionState;
    size_t startedThisFrame = 0;

    const auto& subEmittersOf(ParticleSystemSubType kind) const { return subEmitters[static_cast<size_t>(kind)]; }
    void setLocalToWorld(const Mat4& matrix);
    /// Where new particles start from.
    Mat4 emitterMatrix(const ParticleSystemReadOnlyState& readOnly) const;
    void Tick(const ParticleSystemReadOnlyState& readOnly, float dt);
    void forgetSubEmitters();
    void ClearSubEmitterCommandBuffer();
};

/// What takes the vectors of a module into the space of the simulation.
Matrix3x3f GetTransformationMatrix(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                                   bool moduleInWorld);
/// The same, and what takes them back.
std::pair<Matrix3x3f, Matrix3x3f> GetTransformationMatrices(const ParticleSystemReadOnlyState& readOnly,
                                                            const ParticleSystemState& state, bool moduleInWorld);

/// Of one particle, in the world and with what the modules have added.
std::pair<Vec3, Vec3> CalculatePositionAndVelocity(const ParticleSystemReadOnlyState& readOnly,
                                                   const ParticleSystemState& state, const ParticleSystemParticles& set,
                                                   size_t i);

} // namespace KKP
