/*
 * Gives a system its picture, blending and material, and starts its drawing each frame. The
 * setters store the texture first, then adapt the blending to it, then derive the frame corners
 * from it. Drawing waits for the jobs, finds a buffer for the quads and hands both to the renderer
 * class, which calls back here for the colours, sizes and sheet frames of the moment.
 */
#include "engine/render/Material.h"
#include "engine/render/SpriteFrame.h"
#include "kparticle/drawing/ParticleSystemRenderer.h"
#include "kparticle/system/ParticleSystemManager.h"

using namespace engine;

namespace KKP {
namespace {

// Quads built at a time with a material: 12000 particles go out as 5333, 5333 and 1334.
constexpr size_t kQuadsInMaterialChunk = 5333;

bool isWholeSquare(const Rect& rect, bool rotated, Vec2 offset, Size untrimmed) {
    const auto same = [](float a, float b) { return std::abs(a - b) <= 1e-6f; };
    return !rotated && rect.origin == Vec2() && offset == Vec2() && same(untrimmed.width, untrimmed.height) &&
           same(rect.size.width, untrimmed.width) && same(rect.size.height, untrimmed.height);
}

} // namespace

void KParticleSystem::setTexture(Texture* texture) {
    if (texture)
        setTextureWithRect(*texture, {{}, texture->getContentSize()}, false, {}, texture->getContentSize());
    else
        _texture.reset();
}

void KParticleSystem::setDisplayFrame(SpriteFrame* frame) {
    if (frame)
        setTextureWithRect(*frame->getTexture(), frame->getRect(), frame->isRotated(), frame->getOffset(),
                           frame->getOriginalSize());
    else
        _texture.reset();
}

void KParticleSystem::setTextureWithRect(Texture& texture, const Rect& rect, bool rotated, Vec2 offset,
                                         Size untrimmedSize) {
    setTextureInternal(texture);
    if (!_useMaterialFile)
        initTexCoordsWithRect(rect, rotated, offset, untrimmedSize);
}

void KParticleSystem::initTexCoordsWithRect(const Rect& rect, bool rotated, Vec2 offset, Size untrimmedSize) {
    if (!_texture)
        return;
    // When set, the geometry code skips grid tiles and lets sprite frames keep their own edges. A
    // 64 by 64 rect at the origin, untrimmed, leaves it false; 64 by 32 is not square and sets it.
    _usesFrameRect = !isWholeSquare(rect, rotated, offset, untrimmedSize);
    _vertexInfo = KKP_PARTICLEQUAD_VERTEX_INFO::Create(*_texture, rect, rotated, offset, untrimmedSize);
}

void KParticleSystem::setTextureInternal(Texture& texture) {
    if (_texture == &texture)
        return;
    _texture = &texture;
    updateBlendFunc();
    _uv.framesDirty = true;
}

void KParticleSystem::setBlendFunc(const BlendFunc& blendFunc) {
    if (std::exchange(_blendFunc, blendFunc) != blendFunc)
        updateBlendFunc();
}

void KParticleSystem::updateBlendFunc() {
    if (!_texture)
        return;
    const bool expectsPremultiplied = _blendFunc == BlendFunc::kPremultiplied;
    _opacityModifyRGB = expectsPremultiplied && _texture->hasPremultipliedAlpha();
    // The fallback overwrites the caller's choice, so kPremultiplied has to be set again after a
    // change to a texture with premultiplied alpha.
    if (expectsPremultiplied && !_opacityModifyRGB)
        _blendFunc = BlendFunc::kPlain;
}

void KParticleSystem::setMaterialFile(const std::string& file) {
    _material = file.empty() ? nullptr : Material::load(file);
    if (_material && _useMaterialFile) {
        _vertexInfo = {};
        _usesFrameRect = false;
    }
}

void KParticleSystem::setEmissionModuleBurstData(const EmissionData& bursts) {
    ParticleSystemEmissionData& emission = _emission.data;
    TransferEmissionFromData(emission, bursts);
    // Longest life times highest rate, with the bursts on top: 5 seconds at 10 a second and bursts
    // of 30 and 20 make 100. A negative product is held at 0, since size_t would turn it into a
    // huge number.
    size_t peak = std::max(truncated(CurveGetMaxValue(_initial.startLifetime) * CurveGetMaxValue(emission.rate)), 0);
    for (int i = 0; i < emission.burstCount; ++i)
        peak += emission.burstCounts[i];
    allocMemory(LimitParticleCount(peak));
}

void KParticleSystem::allocMemory(size_t quads) {
    if (_quads.size() < quads)
        _quads.resize(quads);
}

void KParticleSystem::draw(Renderer& renderer, const Mat4&, uint32_t) {
    // First, since it may add particles.
    gParticleSystemManager().SyncJobs();
    if (_useMaterialFile)
        return drawWithMaterial(renderer);
    if (!_texture)
        return;
    // Render advances by the size of its buffer, which must not be 0 when there are particles.
    // Room for all of them means a single round.
    allocMemory(GetParticleCount());
    ParticleSystemRenderer::Render(*this, _quads, renderer,
                                   {_texture, getProgramState(), _blendFunc, getGlobalZOrder()});
}

void KParticleSystem::drawWithMaterial(Renderer& renderer) {
    const Material::Technique* technique = _material ? _material->getCurrentTechnique() : nullptr;
    if (!technique || technique->passes.empty() || !technique->passes.front().programState)
        return;
    const Material::Pass& pass = technique->passes.front();
    // Only sprites move the material's own time on.
    const BlendFunc& blend = pass.renderState.blendEnabled ? pass.renderState.blendFunc : _blendFunc;

    // Shared by all systems and refilled in each round, so drawing must stay on one thread.
    static auto& chunk = *new std::vector<Quad>(kQuadsInMaterialChunk);
    ParticleSystemRenderer::Render(
        *this, chunk, renderer,
        {_texture ? _texture.get() : Texture::white(), pass.programState, blend, getGlobalZOrder()},
        Mat4::scaling({1, 1, _renderer.orthographic ? 0.0f : 1.0f}));
}

void KParticleSystem::UpdateModulesNonIncremental(const ParticleSystemParticles& set,
                                                  ParticleSystemParticlesTempData& temp, size_t first, size_t end) {
    // The modules work on copies, so the changes of one frame do not pile up on those of the last.
    // temp needs room up to `end` beforehand.
    std::copy_n(set.color.data() + first, end - first, temp.color.data() + first);
    std::copy_n(set.size.data() + first, end - first, temp.size.data() + first);
    if (_colorOverLife.enabled)
        _colorOverLife.Update(set, temp.color.data(), first, end);
    if (_colorBySpeed.enabled)
        _colorBySpeed.Update(_readOnly, set, temp.color.data(), first, end);
    if (_sizeOverLife.enabled)
        _sizeOverLife.Update(set, temp.size.data(), first, end);
    if (_sizeBySpeed.enabled)
        _sizeBySpeed.Update(_readOnly, set, temp.size.data(), first, end);

    // Empty means that no system has animated its sheet yet. The first that does gets zeros for
    // the whole of temp, so particles merged before it read frame 0.
    if (!temp.sheetFrame.empty())
        std::fill_n(temp.sheetFrame.data() + first, end - first, 0.0f);
    else if (_uv.enabled)
        temp.sheetFrame.assign(temp.size.size(), 0);
    if (_uv.enabled) {
        _uv.Update(set, temp.sheetFrame.data(), first, end);
        // Has to happen before the quads are built, which read these same spriteFrames.
        _uv.RefreshFrames(_renderer.spriteFrames);
    }
}

} // namespace KKP
