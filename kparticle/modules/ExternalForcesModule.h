#pragma once

#include "kparticle/modules/ParticleSystemModule.h"

namespace KKP {

/// How strongly a system would answer to forces in the scene. Scenes have no such forces, so it is only kept.
struct ExternalForcesModule : ParticleSystemModule {
    float multiplier = 1;

    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        transfer.Transfer(multiplier, "multiplier");
    }
};

/// Pulls towards the centre: fully next to it, and not at all from the radius on.
void ApplyRadialForce(ParticleSystemParticles& set, size_t first, size_t end, Vec3 centre, float radius, float strength,
                      float dt);
void ApplyDirectionalForce(ParticleSystemParticles& set, size_t first, size_t end, Vec3 direction, float strength,
                           float dt);

} // namespace KKP
