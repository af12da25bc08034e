/*
 * Passes texture, data file and pose from the scene file to a node through the
 * BakedAnimationTarget interface, so the concrete node class need not be known here. Creating the
 * node is left to KivBakeNodeLoaderOf.
 */
#include "nimbrel/loaders/KivBakeNodeLoader.h"

#include "engine/render/SpriteFrame.h"
#include "engine/scene/Node.h"
#include "nimbrel/timeline/TrackTargets.h"

using namespace engine;

namespace nimbrel {

void KivBakeNodeLoader::onHandlePropTypeTexture(const Property& property, Texture* texture) {
    if (property.name == "texture")
        property.nodeAs<BakedAnimationTarget>().setTexture(texture);
    else
        NodeLoader::onHandlePropTypeTexture(property, texture);
}

// A frame counts for its texture alone, and a null frame becomes a null texture. The name is
// checked in the texture handler, so an unknown one ends in NodeLoader's texture handler, not in
// its sprite frame handler.
void KivBakeNodeLoader::onHandlePropTypeSpriteFrame(const Property& property, SpriteFrame* frame) {
    onHandlePropTypeTexture(property, frame ? frame->getTexture() : nullptr);
}

void KivBakeNodeLoader::onHandlePropTypeBakeDataFile(const Property& property, const std::string& file) {
    if (property.name == "bakeDataFile")
        property.nodeAs<BakedAnimationTarget>().setBakeDataFile(file);
    else
        NodeLoader::onHandlePropTypeBakeDataFile(property, file);
}

void KivBakeNodeLoader::onHandlePropTypeBakeAnimation(const Property& property, const AnimationPose& pose) {
    if (property.name == "bakeAnimation")
        property.nodeAs<BakedAnimationTarget>().setBakeFrame({pose.name, pose.time, pose.loop});
    else
        NodeLoader::onHandlePropTypeBakeAnimation(property, pose);
}

} // namespace nimbrel
