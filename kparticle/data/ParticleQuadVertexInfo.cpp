#include "kparticle/data/ParticleQuadVertexInfo.h"

#include "engine/render/Texture.h"

using namespace engine;

namespace KKP {

KKP_PARTICLEQUAD_VERTEX_INFO KKP_PARTICLEQUAD_VERTEX_INFO::Create(const Texture& texture, const Rect& rect,
                                                                  bool rotated, Vec2 offset, Size untrimmedSize) {
    const double scale = untrimmedSize.width > 0 ? 2.0 / untrimmedSize.width : 0;
    const auto extent = [scale](float points) { return static_cast<float>(points * scale); };
    const Vec2 half = rect.size.center();
    return {extent(half.x - offset.x), extent(half.x + offset.x), extent(half.y - offset.y), extent(half.y + offset.y),
            texture.cornersOf(rect, rotated)};
}

} // namespace KKP
