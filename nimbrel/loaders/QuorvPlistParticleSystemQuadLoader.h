#pragma once

#include "nimbrel/loaders/ParticleSystemQuadLoader.h"

namespace nimbrel {

/// Loads plist particle systems, which take their picture from "displayFrame". The layer that has the node class
/// registers `LoaderOf<TheNode, QuorvPlistParticleSystemQuadLoader>` as "QuorvParticleSystem".
class QuorvPlistParticleSystemQuadLoader : public ParticleSystemQuadLoader {
protected:
    void onHandlePropTypeSpriteFrame(const Property& property, engine::SpriteFrame* frame) override;
};

} // namespace nimbrel
