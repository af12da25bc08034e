#pragma once

#include "engine/draw/ParticleEmitter.h"
#include "engine/render/SpriteFrameCache.h"

namespace engine {

/// Draws each particle of an emitter as a picture, and remembers which frame that is.
class ParticleQuads {
public:
    virtual ~ParticleQuads() = default;

    ParticleEmitter& getEmitter() const { return _emitter; }
    /// The living particles as they look now, around the emitter.
    std::span<const Quad> updateParticleQuads();

    /// Remembers that the picture is the frame of this name in one of these sheets.
    void setParticlyKeyInfo(bool enabled, const std::string& frameName, const SheetSet& sheets);
    /// Takes the remembered frame anew, from the given sheets or else from the remembered ones.
    void resetTextureByKeyInfo(const SheetSet& sheets);

protected:
    explicit ParticleQuads(ParticleEmitter& emitter) : _emitter(emitter) {}

    void setPicture(const Texture* texture, const Rect& rect, bool rotated, Vec2 offset, Size untrimmedSize);
    void drawQuads(Renderer& renderer, const Mat4& transform);

private:
    Color4B colorOf(const Particle& particle) const;

    ParticleEmitter& _emitter;
    TexCorners _corners;
    /// The picture around the centre of a particle of size 1.
    Rect _shape;
    std::vector<Quad> _quads;
    bool _keyEnabled = false;
    std::string _keyFrameName;
    SheetSet _keySheets;
};

/// A kind of emitter made visible.
template <class Emitter>
class DrawnAsQuads : public Emitter, public ParticleQuads {
public:
    DrawnAsQuads() : ParticleQuads(static_cast<ParticleEmitter&>(*this)) {}

    void setTextureWithRect(Texture* texture, const Rect& rect, bool rotated, Vec2 offset,
                            Size untrimmedSize) override {
        Emitter::setTextureWithRect(texture, rect, rotated, offset, untrimmedSize);
        setPicture(texture, rect, rotated, offset, untrimmedSize);
    }
    void draw(Renderer& renderer, const Mat4& transform, uint32_t) override { drawQuads(renderer, transform); }
};

} // namespace engine
