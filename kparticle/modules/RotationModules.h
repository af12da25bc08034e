#pragma once

#include "kparticle/modules/ParticleSystemModule.h"

// Both modules add degrees a second to the rotational speed of a step, in a set that has one.
namespace KKP {

/// Spin over a particle's life.
struct RotationModule : ParticleSystemModule {
    MinMaxCurve curve;

    void Update(ParticleSystemParticles& set, size_t first, size_t end) const;
    /// Adds the whole angle since birth.
    void UpdateProcedural(ParticleSystemParticles& set) const;

    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        transfer.Transfer(curve, "curve");
    }
};

/// Spin by a particle's speed.
struct RotationBySpeedModule : ParticleSystemModule {
    MinMaxCurve curve;
    /// The speeds at the curve's two ends.
    Vec2 range{0, 1};

    void Update(const ParticleSystemReadOnlyState& readOnly, ParticleSystemParticles& set, size_t first,
                size_t end) const;

    void CheckConsistency();
    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        transfer.Transfer(curve, "curve");
        transfer.Transfer(range, "range");
    }
};

} // namespace KKP
