/*
 * Takes a system's particles through sorting, modules and geometry to the engine's renderer, or
 * merges them into a larger set for a combined draw. Both paths get their looks from the system's
 * own modules, written to the same range of indices as the particles. Drawing reorders the
 * system's particles in place.
 */
#include "kparticle/drawing/ParticleSystemRenderer.h"

#include "engine/scene/Director.h"
#include "kparticle/drawing/ParticleGeometry.h"
#include "kparticle/drawing/ParticleSort.h"
#include "kparticle/math/Transform.h"

using namespace engine;

namespace KKP {

void ParticleSystemRenderer::Render(KParticleSystem& system, std::span<Quad> buffer, Renderer& renderer,
                                    const DrawState& state, const Mat4& afterwards) {
    ParticleSystemParticles& set = system._particles;
    const size_t count = set.array_size();
    if (count == 0 || !hasQuads(system._renderer.renderMode))
        return;
    const ParticleSystemReadOnlyState& readOnly = system._readOnly;
    const Mat4 toWorld = readOnly.useLocalSpace ? Transform::GetLocalToWorldMatrixNoScale(system) : Mat4();
    // Sorting before temp is filled spares moving its entries along. Depth here is z in the world,
    // not distance from the camera.
    Sort(toWorld, set, system._renderer.sortMode);

    static auto& temp = *new ParticleSystemParticlesTempData;
    temp.color.resize(count);
    temp.size.resize(count);
    // Values left by another system would make this one look animated; the modules fill it again
    // if needed.
    temp.sheetFrame.resize(0);
    system.UpdateModulesNonIncremental(set, temp, 0, count);
    // Has to follow the modules, which may still change the alpha.
    if (system.isOpacityModifyRGB())
        std::ranges::transform(temp.color, temp.color.begin(), [](Color4B color) { return premultiplied(color); });

    // Sizes have had the render scale since birth.
    const float renderScale = readOnly.GetRenderScale();
    const ParticleSystemGeomConstInputData input{
        .settings = system._renderer,
        .toWorld = toWorld,
        .scale = unscaled(readOnly.globalScale, {renderScale, renderScale, renderScale}),
        .camera = Director::getInstance()->getCameraPosition(),
        .tiles = system.GetNumTiles(),
        .sheetMode = system._uv.mode,
        .usesFrameRect = system._usesFrameRect,
        .defaultFrame = system._vertexInfo};
    // The buffer is overwritten in each round, so addQuads must be finished with it on return.
    for (size_t done = 0; done < count; done += buffer.size()) {
        const std::span<Quad> quads = buffer.first(std::min(buffer.size(), count - done));
        GenerateParticleGeometryForMode(quads, input, set, temp, done);
        renderer.addQuads(state, quads, afterwards);
    }
}

// The caller advances nothing itself: systems of 100 and 50 particles take `offset` from 0 to 100
// to 150.
void ParticleSystemRenderer::CombineParticleBuffersRec(size_t& offset, ParticleSystemParticles& set,
                                                       ParticleSystemParticlesTempData& temp, KParticleSystem& system) {
    const size_t end = offset + system.GetParticleCount();
    set.array_merge_preallocated(system._particles, offset);
    if (system._readOnly.useLocalSpace) {
        const Mat4 toWorld = Transform::GetLocalToWorldMatrix(system);
        for (size_t i = offset; i < end; ++i) {
            ParticleSystemParticle particle = set.get(i);
            particle.position = toWorld.transformPoint3D(particle.position);
            // Directions pass through the 3 by 3 part, which leaves out the translation.
            for (Vec3* direction : {&particle.velocity, &particle.addedVelocity, &particle.axisOfRotation})
                *direction = Matrix3x3f(toWorld) * *direction;
            set.set(i, particle);
        }
    }
    // Runs on the merged copies, after their move to world space.
    system.UpdateModulesNonIncremental(set, temp, offset, end);
    offset = end;
}

} // namespace KKP
