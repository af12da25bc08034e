#pragma once

#include "kparticle/modules/ParticleSystemModule.h"

// Both modules multiply the sizes of one frame, not the particles' own.
namespace KKP {

/// Size over a particle's life.
struct SizeModule : ParticleSystemModule {
    MinMaxCurve curve;

    void Update(const ParticleSystemParticles& set, float* sizes, size_t first, size_t end) const;
    void UpdateSingle(const ParticleSystemParticle& particle, float& size) const;

    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        transfer.Transfer(curve, "curve");
    }
};

/// Size by a particle's speed.
struct SizeBySpeedModule : ParticleSystemModule {
    MinMaxCurve curve;
    /// The speeds at the curve's two ends.
    Vec2 range{0, 1};

    void Update(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemParticles& set, float* sizes,
                size_t first, size_t end) const;
    void UpdateSingle(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemParticle& particle,
                      float& size) const;

    void CheckConsistency();
    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        transfer.Transfer(curve, "curve");
        transfer.Transfer(range, "range");
    }
};

} // namespace KKP
