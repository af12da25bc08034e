#pragma once

#include "engine/draw/ParticleQuads.h"

namespace engine {

/// Draws the particles of many emitters in one call: with its own texture and blending, and in its own space.
class ParticleBatchNode : public Node {
public:
    static ParticleBatchNode* create(Texture* texture) { return engine::create<ParticleBatchNode>(texture); }
    bool init(Texture* texture);

    Texture* getTexture() const { return _texture; }
    void setBlendFunc(const BlendFunc& blendFunc) { _blendFunc = blendFunc; }

    // Emitters call these from their `setBatchNode`. They are not held, and show only while they are on stage.
    void addEmitter(ParticleQuads& emitter) { _emitters.emplace_back(&emitter); }
    void removeEmitter(const ParticleQuads& emitter);

    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

private:
    RefPtr<Texture> _texture;
    BlendFunc _blendFunc = BlendFunc::kPremultiplied;
    std::vector<WeakPtr<ParticleQuads>> _emitters;
};

} // namespace engine
