#pragma once

#include "kparticle/data/ParticleSystemParticles.h"
#include "kparticle/data/ParticleSystemState.h"

namespace KKP {

/// One aspect of a system, with its settings. The system calls it only while it is enabled, for the particles from
/// `first` up to `end`. Settings are stored as given; a module's `CheckConsistency` repairs them after a transfer.
struct ParticleSystemModule {
    bool enabled = false;

    void Transfer(auto& transfer) { transfer.Transfer(enabled, "enabled"); }
};

} // namespace KKP
