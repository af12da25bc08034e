#pragma once

#include "kparticle/math/MinMaxGradient.h"
#include "kparticle/modules/ParticleSystemModule.h"

// Both modules tint the colours of one frame, not the particles' own.
namespace KKP {

/// Colour over a particle's life.
struct ColorModule : ParticleSystemModule {
    MinMaxGradient gradient;

    void Update(const ParticleSystemParticles& set, Color4B* colors, size_t first, size_t end) const;
    void UpdateSingle(const ParticleSystemParticle& particle, Color4B& color) const;

    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        transfer.Transfer(gradient, "gradient");
    }
};

/// Colour by a particle's speed.
struct ColorBySpeedModule : ParticleSystemModule {
    MinMaxGradient gradient;
    /// The speeds at the gradient's two ends.
    Vec2 range{0, 1};

    void Update(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemParticles& set, Color4B* colors,
                size_t first, size_t end) const;
    void UpdateSingle(const ParticleSystemReadOnlyState& readOnly, const ParticleSystemParticle& particle,
                      Color4B& color) const;

    void CheckConsistency();
    void Transfer(auto& transfer) {
        ParticleSystemModule::Transfer(transfer);
        transfer.Transfer(gradient, "gradient");
        transfer.Transfer(range, "range");
    }
};

} // namespace KKP
