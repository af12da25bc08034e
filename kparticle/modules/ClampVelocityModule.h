#pragma once

#include "kparticle/modules/AxisCurves.h"
#include "kparticle/modules/ParticleSystemModule.h"

namespace KKP {

/// Slows particles: those above a limit, which is their speed or one for each axis, and all of them by drag. It judges
/// the velocity together with what other modules have added.
class ClampVelocityModule : public ParticleSystemModule, public AxisCurves {
public:
    MinMaxCurve magnitude;
    /// Speed lost a second.
    MinMaxCurve drag;
    bool separateAxis = false;
    bool multiplyDragByParticleSize = false;
    bool multiplyDragByParticleVelocity = false;
    /// The share of the excess that goes in a thirtieth of a second; 0 lifts the limit.
    float dampen = 1;

    void Update(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                ParticleSystemParticles& set, size_t first, size_t end, float dt) const;

    void CheckConsistency();
    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        transferCurves(transfer);
        transfer.Transfer(magnitude, "magnitude");
        transfer.Transfer(separateAxis, "separateAxis");
        transfer.Transfer(inWorldSpace, "inWorldSpace");
        transfer.Transfer(multiplyDragByParticleSize, "multiplyDragByParticleSize");
        transfer.Transfer(multiplyDragByParticleVelocity, "multiplyDragByParticleVelocity");
        transfer.Transfer(dampen, "dampen");
        transfer.Transfer(drag, "drag");
    }

private:
    void limitAxes(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                   ParticleSystemParticles& set, size_t first, size_t end, float share) const;
    void limitSpeed(Vec3 scale, ParticleSystemParticles& set, size_t first, size_t end, float share) const;
    void applyDrag(ParticleSystemParticles& set, size_t first, size_t end, float dt) const;
};

} // namespace KKP
