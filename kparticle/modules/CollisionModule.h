#pragma once

#include "kparticle/modules/ParticleSystemModule.h"

namespace KKP {

/// Only holds its place in the stored forms: particles collide with nothing.
struct CollisionModule : ParticleSystemModule {
    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        // The stored forms have this very key.
        bool placeholder = true;
        transfer.Transfer(placeholder, "TODO: CollisionModule::Transfer");
    }
};

} // namespace KKP
