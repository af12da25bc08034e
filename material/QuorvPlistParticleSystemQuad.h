#pragma once

#include "engine/draw/ParticleQuads.h"
#include "material/QuorvPlistParticleSystem.h"

/// The plist emitter that draws each particle as a picture: "QuorvParticleSystem" in scene files.
class QuorvPlistParticleSystemQuad : public engine::DrawnAsQuads<QuorvPlistParticleSystem> {
public:
    static QuorvPlistParticleSystemQuad* create();
    /// Null for a wrong emitter type, budget or embedded picture.
    static QuorvPlistParticleSystemQuad* create(const std::string& fileName);
    static QuorvPlistParticleSystemQuad* create(const engine::ValueMap& dictionary);
    static QuorvPlistParticleSystemQuad* createWithTotalParticles(int count);

    /// A budget larger than any before makes the particles show the whole texture: set a frame after it.
    void setTotalParticles(int count) override;
    /// On leaving one it takes over that one's texture.
    void setBatchNode(engine::ParticleBatchNode* batchNode) override;
    void draw(engine::Renderer& renderer, const engine::Mat4& transform, uint32_t flags) override;
    /// Shows another part of the texture that it has.
    void initTexCoordsWithRect(const engine::Rect& rect, bool rotated, engine::Vec2 offset, engine::Size untrimmedSize);
    /// Shows the whole of it.
    void updateTexCoords();

    // For callers outside this repository.
    std::string getDescription() const;
};
