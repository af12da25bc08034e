#pragma once

#include "kparticle/data/ParticleSystemParticles.h"

namespace KKP {

class KParticleSystem;

/// Lets the living particles of a system emit into its birth sub-emitters, each by its own age.
struct SubModule {
    /// Follows the ageing of a step of `dt`.
    static void Update(KParticleSystem& system, ParticleSystemParticles& set, size_t first, size_t end, float dt);
};

} // namespace KKP
