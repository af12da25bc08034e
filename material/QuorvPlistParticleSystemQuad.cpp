/*
 * Draws the plist emitter's particles as quads, either by itself or through a batch node. While a
 * batch node is set, draw() leaves the work to it, since the particles would otherwise appear
 * twice. The part of the texture that they show goes through initTexCoordsWithRect(), also when
 * updateTexCoords() asks for the whole.
 */
#include "material/QuorvPlistParticleSystemQuad.h"

#include "engine/base/Strings.h"
#include "engine/draw/ParticleBatchNode.h"

using namespace engine;

QuorvPlistParticleSystemQuad* QuorvPlistParticleSystemQuad::create() {
    // Qualified, because the class's own create() overloads would hide the engine's template.
    return engine::create<QuorvPlistParticleSystemQuad>();
}

QuorvPlistParticleSystemQuad* QuorvPlistParticleSystemQuad::create(const std::string& fileName) {
    auto* system = autoreleased<QuorvPlistParticleSystemQuad>();
    return system->initWithFile(fileName) ? system : nullptr;
}

QuorvPlistParticleSystemQuad* QuorvPlistParticleSystemQuad::create(const ValueMap& dictionary) {
    auto* system = autoreleased<QuorvPlistParticleSystemQuad>();
    return system->initWithDictionary(dictionary) ? system : nullptr;
}

QuorvPlistParticleSystemQuad* QuorvPlistParticleSystemQuad::createWithTotalParticles(int count) {
    auto* system = autoreleased<QuorvPlistParticleSystemQuad>();
    return system->initWithTotalParticles(count) ? system : nullptr;
}

void QuorvPlistParticleSystemQuad::setTotalParticles(int count) {
    // Compared before the base call, which may enlarge the array: with 100 particles in it, a
    // count of 150 grows and 80 does not.
    const bool grows = count > std::ssize(particles());
    QuorvPlistParticleSystem::setTotalParticles(count);
    if (grows)
        updateTexCoords();
}

void QuorvPlistParticleSystemQuad::setBatchNode(ParticleBatchNode* batchNode) {
    ParticleBatchNode* old = getBatchNode();
    if (batchNode == old)
        return;
    if (old)
        old->removeEmitter(*this);
    // The old node gives the system up before the pointer changes, and the new one gets it when
    // getBatchNode() already names that node. If `batchNode` is null here, `old` is not, since two
    // nulls have returned above.
    QuorvPlistParticleSystem::setBatchNode(batchNode);
    if (batchNode)
        batchNode->addEmitter(*this);
    else
        setTexture(old->getTexture());
}

void QuorvPlistParticleSystemQuad::draw(Renderer& renderer, const Mat4& transform, uint32_t flags) {
    if (!getBatchNode())
        DrawnAsQuads::draw(renderer, transform, flags);
}

void QuorvPlistParticleSystemQuad::initTexCoordsWithRect(const Rect& rect, bool rotated, Vec2 offset,
                                                         Size untrimmedSize) {
    setPicture(getTexture(), rect, rotated, offset, untrimmedSize);
}

void QuorvPlistParticleSystemQuad::updateTexCoords() {
    // For a texture of 64 by 32 the rectangle starts at (0, 0) and has that size; the equal
    // untrimmed size and the zero offset say that nothing was cut off.
    if (const Texture* texture = getTexture())
        initTexCoordsWithRect({{}, texture->getContentSize()}, false, {}, texture->getContentSize());
}

std::string QuorvPlistParticleSystemQuad::getDescription() const {
    return format("<QuorvPlistParticleSystemQuad | Tag = %d, Total Particles = %d>", getTag(), getTotalParticles());
}
