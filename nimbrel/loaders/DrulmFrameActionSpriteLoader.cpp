/*
 * Creates DrulmFrameActionSprite nodes and hands them a frame name prefix and a frame index;
 * string and byte properties of other names go on to SpriteLoader.
 */
#include "nimbrel/loaders/DrulmFrameActionSpriteLoader.h"

#include "nimbrel/nodes/DrulmFrameActionSprite.h"

using namespace engine;

namespace nimbrel {

Node* DrulmFrameActionSpriteLoader::createNode(Node*, KIVReader&) {
    return DrulmFrameActionSprite::create();
}

void DrulmFrameActionSpriteLoader::onHandlePropTypeString(const Property& property, const std::string& value) {
    if (property.name == "frameNamePrefix")
        property.nodeAs<DrulmFrameActionSprite>().setFrameNamePrefix(value);
    else
        SpriteLoader::onHandlePropTypeString(property, value);
}

// The index arrives as a byte, so this handler can pass on 0 to 255.
void DrulmFrameActionSpriteLoader::onHandlePropTypeByte(const Property& property, uint8_t value) {
    if (property.name == "frameIndex")
        property.nodeAs<DrulmFrameActionSprite>().setFrameIndex(value);
    else
        SpriteLoader::onHandlePropTypeByte(property, value);
}

} // namespace nimbrel
