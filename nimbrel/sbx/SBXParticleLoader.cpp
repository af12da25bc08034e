/*
 * Gives an emitter its picture from a texture or a sprite frame, then groups its particles if an
 * engine switch asks for it. Each of the two handlers has its own switch.
 */
#include "nimbrel/sbx/SBXParticleLoader.h"

#include "engine/base/EngineConfig.h"
#include "engine/draw/ParticleSystem.h"

using namespace engine;

namespace nimbrel {
namespace {

void groupIf(bool wanted, const Property& property) {
    if (wanted)
        property.nodeAs<ParticleSystem>().setPositionType(ParticleSystem::PositionType::Grouped);
}

} // namespace

void SBXParticleLoader::onHandlePropTypeTexture(const Property& property, Texture* texture) {
    ParticleSystemQuadLoader::onHandlePropTypeTexture(property, texture);
    groupIf(EngineConfig::isSBXParticlePositionTypeSettable(), property);
}

void SBXParticleLoader::onHandlePropTypeSpriteFrame(const Property& property, SpriteFrame* frame) {
    const bool fromSheet = EngineConfig::isSBXParticleUseTexturePlist();
    // The sheet switch decides which property brings the picture; the other one is logged only
    // when sheets are in use.
    if (property.name != (fromSheet ? "displayFrame" : "texture")) {
        if (fromSheet)
            logUnexpected(property);
    } else if (frame) {
        useFrame(property, *frame, {});
    }
    groupIf(EngineConfig::isParticlePositionTypeGroupWhenSetTexture(), property);
}

} // namespace nimbrel
