#pragma once

#include "engine/render/Renderer.h"
#include "kparticle/system/KParticleSystem.h"

namespace KKP {

/// Turns the particles of a system into quads for the engine's renderer. What it needs meanwhile is shared by all
/// systems and kept, so a warm frame allocates nothing.
class ParticleSystemRenderer {
public:
    /// Builds the quads in `buffer`, as many at a time as that holds.
    static void Render(KParticleSystem& system, std::span<engine::Quad> buffer, engine::Renderer& renderer,
                       const engine::DrawState& state, const Mat4& afterwards = {});

    // For callers outside this repository.
    static void RendererBecameVisible() {}
    static void RendererBecameInvisible() {}
    static void SetUsesAxisOfRotationRec(KParticleSystem& system, bool uses) {
        if (uses)
            system.SetUsesAxisOfRotation();
    }
    static bool IsUsingSubEmitter(const KParticleSystem* system) { return system; }
    /// Adds the room that `CombineParticleBuffersRec` needs for a system.
    static void CalculateTotalParticleCount(size_t& total, const KParticleSystem& system) {
        total += system.GetParticleCount();
    }
    /// For drawing several systems as one: copies a system's particles, in world space and with their looks of this
    /// frame, to `offset` and on in a set and its data that have room for them, and advances `offset`.
    static void CombineParticleBuffersRec(size_t& offset, ParticleSystemParticles& set,
                                          ParticleSystemParticlesTempData& temp, KParticleSystem& system);
};

} // namespace KKP
