#pragma once

#include "nimbrel/loaders/ParticleSystemQuadLoader.h"

namespace nimbrel {

/// Loads the particle systems of the older layer files, whose picture and position type follow the engine's switches.
class SBXParticleLoader : public ParticleSystemQuadLoader {
protected:
    void onHandlePropTypeTexture(const Property& property, engine::Texture* texture) override;
    void onHandlePropTypeSpriteFrame(const Property& property, engine::SpriteFrame* frame) override;
};

} // namespace nimbrel
