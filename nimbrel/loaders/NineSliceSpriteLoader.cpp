/*
 * Creates NineSliceSprite nodes and sets their frame, preferred size and insets. The properties
 * "blendFunc" and "contentSize" are taken here and dropped, while other unknown names go to
 * NodeLoader.
 */
#include "nimbrel/loaders/NineSliceSpriteLoader.h"

#include "engine/draw/NineSliceSprite.h"
#include "nimbrel/loaders/InsetProperties.h"

using namespace engine;

namespace nimbrel {

Node* NineSliceSpriteLoader::createNode(Node*, KIVReader&) {
    auto* sprite = engine::create<NineSliceSprite>();
    sprite->setAnchorPoint({0, 0});
    return sprite;
}

void NineSliceSpriteLoader::onHandlePropTypeSpriteFrame(const Property& property, SpriteFrame* frame) {
    if (property.name == "spriteFrame")
        property.nodeAs<NineSliceSprite>().setSpriteFrame(frame);
    else
        NodeLoader::onHandlePropTypeSpriteFrame(property, frame);
}

// Accepts "blendFunc" without using the value, which keeps that name from reaching NodeLoader's
// handler.
void NineSliceSpriteLoader::onHandlePropTypeBlendFunc(const Property& property, const BlendFunc& value) {
    if (property.name != "blendFunc")
        NodeLoader::onHandlePropTypeBlendFunc(property, value);
}

// The key "preferedSize" must keep this spelling to match the scene files. "contentSize" matches
// neither branch that acts, so a file that holds both gets its size from the preferred one,
// whatever their order.
void NineSliceSpriteLoader::onHandlePropTypeSize(const Property& property, Size value) {
    if (property.name == "preferedSize")
        property.nodeAs<NineSliceSprite>().setPreferredSize(value);
    else if (property.name != "contentSize")
        NodeLoader::onHandlePropTypeSize(property, value);
}

void NineSliceSpriteLoader::onHandlePropTypeFloat(const Property& property, float value) {
    if (!applyInset(property.nodeAs<NineSliceSprite>(), property.name, value))
        NodeLoader::onHandlePropTypeFloat(property, value);
}

} // namespace nimbrel
