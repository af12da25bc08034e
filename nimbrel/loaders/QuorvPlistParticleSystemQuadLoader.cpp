/*
 * Passes a "displayFrame" to the inherited useFrame along with its one sheet file, and logs a
 * frame property of another name instead of asking the base.
 */
#include "nimbrel/loaders/QuorvPlistParticleSystemQuadLoader.h"

#include "engine/render/SpriteFrame.h"

using namespace engine;

namespace nimbrel {

void QuorvPlistParticleSystemQuadLoader::onHandlePropTypeSpriteFrame(const Property& property, SpriteFrame* frame) {
    if (property.name != "displayFrame")
        logUnexpected(property);
    else if (frame)
        useFrame(property, *frame, {frame->getSheetFile()});
}

} // namespace nimbrel
