/*
 * Passes the data file, atlas file and skin to a SkeletonNode, each as its property arrives, with
 * no order imposed here. Creating the node is left to derived loaders, and what they create must
 * be a SkeletonNode, since the handlers treat it as one.
 */
#include "nimbrel/loaders/SkeletonLoader.h"

#include "runtimes/skeleton/SkeletonNode.h"

using namespace engine;

namespace nimbrel {

using skeleton::SkeletonNode;

void SkeletonLoader::onHandlePropTypeSpineSkel(const Property& property, const std::string& file) {
    if (property.name == "dataFile")
        property.nodeAs<SkeletonNode>().setDataFile(file);
    else
        NodeLoader::onHandlePropTypeSpineSkel(property, file);
}

void SkeletonLoader::onHandlePropTypeSpineAtlas(const Property& property, const std::string& file) {
    if (property.name == "atlasFile")
        property.nodeAs<SkeletonNode>().setAtlasFile(file);
    else
        NodeLoader::onHandlePropTypeSpineAtlas(property, file);
}

void SkeletonLoader::onHandlePropTypeSpineSkin(const Property& property, const std::string& skin) {
    if (property.name == "skin")
        property.nodeAs<SkeletonNode>().setSkin(skin);
    else
        NodeLoader::onHandlePropTypeSpineSkin(property, skin);
}

// A pose named "frame" is dropped without a log; other names go to the base.
void SkeletonLoader::onHandlePropTypeSkelFrame(const Property& property, const AnimationPose& pose) {
    if (property.name != "frame")
        NodeLoader::onHandlePropTypeSkelFrame(property, pose);
}

void SkeletonLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    // These names are taken and ignored, so they do not reach the base: "autoPlay" has no effect
    // here, whether true or false.
    constexpr std::array kEditorSwitches{"autoPlay", "debugBones", "debugSlots", "debugBoundingRect"};
    if (!std::ranges::count(kEditorSwitches, property.name))
        NodeLoader::onHandlePropTypeCheck(property, value);
}

} // namespace nimbrel
