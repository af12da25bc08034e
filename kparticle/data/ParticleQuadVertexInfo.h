#pragma once

#include "engine/render/Vertex.h"

namespace engine {
class Texture;
}

namespace KKP {

/// The picture on a particle: how far it reaches, in halves of the particle's size, and where it lies in the texture.
struct KKP_PARTICLEQUAD_VERTEX_INFO {
    float left = 1;
    float right = 1;
    float bottom = 1;
    float top = 1;
    engine::TexCorners corners;

    /// Of a frame that may be trimmed and turned. A particle's size is the untrimmed width.
    static KKP_PARTICLEQUAD_VERTEX_INFO Create(const engine::Texture& texture, const engine::Rect& rect, bool rotated,
                                               engine::Vec2 offset, engine::Size untrimmedSize);
};

} // namespace KKP
