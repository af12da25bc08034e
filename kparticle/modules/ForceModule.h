#pragma once

#include "kparticle/math/Rand.h"
#include "kparticle/modules/AxisCurves.h"
#include "kparticle/modules/ParticleSystemModule.h"

namespace KKP {

/// An acceleration over a particle's life.
class ForceModule : public ParticleSystemModule, public AxisCurves {
public:
    /// Each step draws new weights, which makes particles flutter.
    bool randomizePerFrame = false;

    void Update(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                ParticleSystemParticles& set, size_t first, size_t end, float dt);
    /// Adds the whole way and velocity since birth.
    void UpdateProcedural(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemState& state,
                          ParticleSystemParticles& set) const;
    /// How far it can carry a particle of that lifetime.
    Box CalculateProceduralBounds(const Mat4& localToWorld, float lifetime) const;

    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        transferCurves(transfer);
        transfer.Transfer(inWorldSpace, "inWorldSpace");
        transfer.Transfer(randomizePerFrame, "randomizePerFrame");
    }

private:
    Rand _random;
};

} // namespace KKP
