#pragma once

#include "kparticle/modules/ParticleSystemModule.h"

namespace KKP {

/// The stretch of a cycle that one step covers. It has wrapped round when it ends before it begins.
struct CycleStep {
    float from = 0;
    float to = 0;
    float dt = 0;
    float cycleLength = 0;
};

/// Counts the particles that each step emits.
struct EmissionModule : ParticleSystemModule {
    ParticleSystemEmissionData data;

    EmissionModule() { enabled = true; }

    /// A burst at the very border of two steps fires in both.
    static EmissionCount Emit(const ParticleSystemReadOnlyState& readOnly, ParticleSystemEmissionState& emissionState,
                              const ParticleSystemEmissionData& data, Vec3 velocity, const CycleStep& step);

    void CheckConsistency();
    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        transfer.Transfer(data.type, "m_Type");
        transfer.Transfer(data.rate, "rate");
        transfer.TransferNumbered(data.burstCounts, "cnt");
        transfer.TransferNumbered(data.burstTimes, "time");
        transfer.Transfer(data.burstCount, "m_BurstCount");
        data.burstCount = std::min(data.burstCount, ParticleSystemEmissionData::kMostBursts);
    }
};

} // namespace KKP
