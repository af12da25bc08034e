#pragma once

#include "kparticle/modules/AxisCurves.h"
#include "kparticle/modules/ParticleSystemModule.h"

namespace KKP {

/// A velocity over a particle's life, on top of its own.
struct VelocityModule : ParticleSystemModule, AxisCurves {
    void Update(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                ParticleSystemParticles& set, size_t first, size_t end) const;
    /// Adds the whole way since birth.
    void UpdateProcedural(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                          ParticleSystemParticles& set) const;
    /// How far it can carry a particle of that lifetime.
    Box CalculateProceduralBounds(const Mat4& localToWorld, float lifetime) const;

    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        transferCurves(transfer);
        transfer.Transfer(inWorldSpace, "inWorldSpace");
    }
};

} // namespace KKP
