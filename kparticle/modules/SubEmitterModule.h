#pragma once

#include "kparticle/modules/ParticleSystemModule.h"

namespace KKP {

/// Makes its system emit from the particles of its parent instead of by itself.
struct SubEmitterModule : ParticleSystemModule {
    ParticleSystemSubType subEmitterType = ParticleSystemSubType::Birth;
    uint32_t inheritFlags = 0;

    bool inherits(InheritFlag flag) const { return inheritFlags & flag; }
    void setInherits(InheritFlag flag, bool on) { inheritFlags = on ? inheritFlags | flag : inheritFlags & ~flag; }

    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        transfer.Transfer(subEmitterType, "subEmitterType");
    }
};

} // namespace KKP
