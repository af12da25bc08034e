#pragma once

#include "kparticle/data/ParticleSystemRendererData.h"
#include "kparticle/modules/UVModule.h"

namespace KKP {

/// What all quads of a system have in common in one frame.
struct ParticleSystemGeomConstInputData {
    const ParticleSystemRendererData& settings;
    /// Of a particle's place; `scale` is that of its extent.
    Mat4 toWorld;
    Vec3 scale;
    Vec3 camera;
    UVModule::Tiles tiles;
    UVMode sheetMode;
    bool usesFrameRect;
    KKP_PARTICLEQUAD_VERTEX_INFO defaultFrame;
};

constexpr bool hasQuads(ParticleSystemRenderMode mode) {
    return mode >= ParticleSystemRenderMode::Billboard && mode <= ParticleSystemRenderMode::Vertical;
}

/// Fills all the quads, in world coordinates, with the particles from `first` on.
void GenerateParticleGeometryForMode(std::span<engine::Quad> quads, const ParticleSystemGeomConstInputData& input,
                                     const ParticleSystemParticles& set, const ParticleSystemParticlesTempData& temp,
                                     size_t first);

} // namespace KKP
