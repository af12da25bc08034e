#pragma once

#include "engine/draw/ParticleSystem.h"
#include "engine/render/SpriteFrameCache.h"

namespace engine {

/// A particle system that draws each particle as a picture.
class ParticleSystemQuad : public ParticleSystem {
public:
    static ParticleSystemQuad* create() { return engine::create<ParticleSystemQuad>(); }
    static ParticleSystemQuad* create(const std::string& plistFile) {
        return engine::create<ParticleSystemQuad>(plistFile);
    }

    void setTexture(Texture* texture) override;
    void setTextureWithRect(Texture* texture, const Rect& rect, bool rotated, Vec2 offset, Size untrimmedSize) override;

    /// Remembers that the picture is the frame of this name in one of these sheets.
    void setParticlyKeyInfo(bool enabled, const std::string& frameName, const SheetSet& sheets);
    /// Takes the remembered frame anew, from the given sheets or else from the remembered ones.
    void resetTextureByKeyInfo(const SheetSet& sheets);

    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

private:
    Color4B colorOf(const Particle& particle) const;
    void fillQuads();

    TexCorners _corners;
    /// The picture around the centre of a particle of size 1.
    Rect _shape;
    std::vector<Quad> _quads;
    bool _keyEnabled = false;
    std::string _keyFrameName;
    SheetSet _keySheets;
};

} // namespace engine
