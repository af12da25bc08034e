#pragma once

#include "kparticle/data/ParticleQuadVertexInfo.h"

#include <vector>

namespace KKP {

enum class ParticleSystemRenderMode : int32_t {
    /// Faces the viewer, turned by its rotation.
    Billboard,
    /// Trails behind along its velocity.
    Stretched,
    /// A square on its corner in the x-z plane, and the same in the x-y plane.
    Horizontal,
    Vertical,
    /// Like any other code, draws nothing.
    None,
};

enum class ParticleSystemSortMode : int32_t { None, ByDepth, YoungestFirst, OldestFirst };

/// How the particles of a system become quads.
struct ParticleSystemRendererData {
    /// A material gets its vertices without depth.
    bool orthographic = false;
    float scale = 1;
    ParticleSystemRenderMode renderMode = ParticleSystemRenderMode::Billboard;
    ParticleSystemSortMode sortMode = ParticleSystemSortMode::None;
    /// A stretched particle is this many seconds of its way long, and this many of its sizes.
    float velocityScale = 0;
    float lengthScale = 2;
    /// Kept for the files that have them; with a flat view and a still camera they change nothing.
    float maxParticleSize = 0.5f;
    float cameraVelocityScale = 0;
    float sortingFudge = 0;
    float normalDirection = 1;
    /// Filled by the texture-sheet module.
    std::vector<KKP_PARTICLEQUAD_VERTEX_INFO> spriteFrames;

    float GetSortingFudge() const { return sortingFudge; }

    void Transfer(auto& transfer) {
        transfer.Transfer(scale, "m_Scale");
        transfer.Transfer(renderMode, "m_RenderMode");
        transfer.Transfer(maxParticleSize, "m_MaxParticleSize");
        transfer.Transfer(cameraVelocityScale, "m_CameraVelocityScale");
        transfer.Transfer(velocityScale, "m_VelocityScale");
        transfer.Transfer(lengthScale, "m_LengthScale");
        transfer.Transfer(sortingFudge, "m_SortingFudge");
        transfer.Transfer(normalDirection, "m_NormalDirection");
        transfer.Transfer(sortMode, "m_SortMode");
    }
};

} // namespace KKP
