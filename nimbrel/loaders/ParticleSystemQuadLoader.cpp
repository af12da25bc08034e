/*
 * Creates particle systems and fills their emitter from the scene file. Rate, duration, mode and
 * colours are written straight into the emitter's config, paired values go through a
 * ParticleQuantity found by name, and the picture comes as a texture or as a sprite frame. Both
 * picture handlers also record a key and a sheet set with the node. Names that are not known here
 * go to NodeLoader.
 */
#include "nimbrel/loaders/ParticleSystemQuadLoader.h"

#include "engine/draw/ParticleSystemQuad.h"
#include "engine/render/SpriteFrame.h"
#include "nimbrel/reader/KIVReader.h"
#include "nimbrel/timeline/ParticleTweens.h"

using namespace engine;

namespace nimbrel {
namespace {

// Returns a reference into the emitter, not a copy, so assigning to a field changes the node
// itself without a setter.
EmitterConfig& configOf(const Property& property) {
    return property.nodeAs<ParticleEmitter>().config();
}

// The pointer from the lookup converts to the result: true when the name was found and its pair
// set, false when the caller must pass the property to NodeLoader.
bool applyQuantity(const Property& property, Vec2 pair) {
    const ParticleQuantity* quantity = ParticleQuantity::find(property.name);
    if (quantity)
        quantity->set(property.node, pair);
    return quantity;
}

} // namespace

Node* ParticleSystemQuadLoader::createNode(Node*, KIVReader&) {
    return engine::create<ParticleSystemQuad>();
}

// Both numbers become enum values as they are, so the numbering of EmitterMode and PositionType is
// part of the file format.
void ParticleSystemQuadLoader::onHandlePropTypeIntegerLabeled(const Property& property, int value) {
    if (property.name == "emitterMode")
        configOf(property).mode = EmitterMode{value};
    else if (property.name == "positionType")
        property.nodeAs<ParticleEmitter>().setPositionType(ParticleEmitter::PositionType{value});
    else
        NodeLoader::onHandlePropTypeIntegerLabeled(property, value);
}

void ParticleSystemQuadLoader::onHandlePropTypePoint(const Property& property, Vec2 value) {
    if (!applyQuantity(property, value))
        NodeLoader::onHandlePropTypePoint(property, value);
}

// Shares the lookup with the point handler, since both value types carry two floats in a Vec2.
void ParticleSystemQuadLoader::onHandlePropTypeFloatVar(const Property& property, Vec2 value) {
    if (!applyQuantity(property, value))
        NodeLoader::onHandlePropTypeFloatVar(property, value);
}

void ParticleSystemQuadLoader::onHandlePropTypeFloat(const Property& property, float value) {
    if (property.name == "emissionRate")
        configOf(property).emissionRate = value;
    else if (property.name == "duration")
        configOf(property).duration = value;
    else
        NodeLoader::onHandlePropTypeFloat(property, value);
}

// Unlike rate and duration, the particle count goes through a setter and not into the config.
void ParticleSystemQuadLoader::onHandlePropTypeInteger(const Property& property, int value) {
    if (property.name == "totalParticles")
        property.nodeAs<ParticleEmitter>().setTotalParticles(value);
    else
        NodeLoader::onHandlePropTypeInteger(property, value);
}

void ParticleSystemQuadLoader::onHandlePropTypeColor4FVar(const Property& property, const Color4FVar& value) {
    if (property.name == "startColor")
        configOf(property).startColor = {value.color, value.variance};
    else if (property.name == "endColor")
        configOf(property).endColor = {value.color, value.variance};
    else
        NodeLoader::onHandlePropTypeColor4FVar(property, value);
}

void ParticleSystemQuadLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    if (property.name == "emitFirstFrameEnabled")
        property.nodeAs<ParticleEmitter>().setEmitFirstFrameEnabled(value);
    else
        NodeLoader::onHandlePropTypeCheck(property, value);
}

void ParticleSystemQuadLoader::onHandlePropTypeTexture(const Property& property, Texture* texture) {
    if (property.name != "texture")
        return NodeLoader::onHandlePropTypeTexture(property, texture);
    // The path is read from the texture further down, so null is reported before that.
    if (!texture)
        property.reader.fail("QuorvPlistParticleSystemQuadLoader得到一个空的Texture2D");
    property.nodeAs<ParticleEmitter>().setTexture(texture);
    property.nodeAs<ParticleQuads>().setParticlyKeyInfo(false, texture->getPath(), property.reader.getPlist());
}

// A null frame under "texture" is ignored and leaves the picture as it was; a real one is recorded
// with the reader's sheets.
void ParticleSystemQuadLoader::onHandlePropTypeSpriteFrame(const Property& property, SpriteFrame* frame) {
    if (property.name != "texture")
        NodeLoader::onHandlePropTypeSpriteFrame(property, frame);
    else if (frame)
        useFrame(property, *frame, property.reader.getPlist());
}

// The first argument is true for a frame with a name and false for one without, whose key is then
// empty; the texture handler passes false with the texture's path. The sheets are a parameter, so
// the caller decides which set is recorded.
void ParticleSystemQuadLoader::useFrame(const Property& property, SpriteFrame& frame, const SheetSet& sheets) {
    property.nodeAs<ParticleQuads>().setParticlyKeyInfo(!frame.getName().empty(), frame.getName(), sheets);
    property.nodeAs<ParticleEmitter>().setDisplayFrame(&frame);
}

} // namespace nimbrel
