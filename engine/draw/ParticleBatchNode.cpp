/*
 * Submits the quads of its emitters under one shared draw state, placing each by its position
 * alone, without rotation or scale. The emitters are held weakly: draw skips the entries of
 * destroyed ones, and removeEmitter sweeps them out along with the one it is given.
 */
#include "engine/draw/ParticleBatchNode.h"

#include "engine/render/Renderer.h"

namespace engine {

bool ParticleBatchNode::init(Texture* texture) {
    _texture = texture;
    return Node::init();
}

void ParticleBatchNode::removeEmitter(const ParticleQuads& emitter) {
    std::erase_if(_emitters, [&](const auto& each) { return !each || each == &emitter; });
}

void ParticleBatchNode::draw(Renderer& renderer, const Mat4& transform, uint32_t) {
    const DrawState state{_texture, getProgramState(), _blendFunc, getGlobalZOrder()};
    for (ParticleQuads* emitter : _emitters) {
        const Node* node = emitter ? &emitter->getEmitter() : nullptr;
        if (node && node->isRunning() && node->isVisible())
            renderer.addQuads(state, emitter->updateParticleQuads(),
                              transform * Mat4::translation({node->getPositionX(), node->getPositionY(), 0}));
    }
}

} // namespace engine
