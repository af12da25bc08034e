/*
 * Creates sprites and sets their frame, flips and custom material. The loaders of localized and
 * tiled polygon sprites derive from this one, so their nodes pass through these handlers too and
 * must be usable as Sprite.
 */
#include "nimbrel/loaders/SpriteLoader.h"

#include "engine/draw/Sprite.h"
#include "engine/render/Material.h"

using namespace engine;

namespace nimbrel {

Node* SpriteLoader::createNode(Node*, KIVReader&) {
    return engine::create<Sprite>();
}

void SpriteLoader::onHandlePropTypeSpriteFrame(const Property& property, SpriteFrame* frame) {
    if (property.name == "displayFrame")
        property.nodeAs<Sprite>().setSpriteFrame(frame);
    else
        NodeLoader::onHandlePropTypeSpriteFrame(property, frame);
}

void SpriteLoader::onHandlePropTypeFlip(const Property& property, Flip value) {
    if (property.name != "flip")
        return NodeLoader::onHandlePropTypeFlip(property, value);
    property.nodeAs<Sprite>().setFlippedX(value.x);
    property.nodeAs<Sprite>().setFlippedY(value.y);
}

void SpriteLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    if (property.name == "useMaterial")
        property.nodeAs<Sprite>().setMaterialEnable(value);
    else
        NodeLoader::onHandlePropTypeCheck(property, value);
}

void SpriteLoader::onHandlePropTypeMaterialBall(const Property& property, const MaterialBall& ball) {
    if (property.name != "materialBall")
        return NodeLoader::onHandlePropTypeMaterialBall(property, ball);
    auto& sprite = property.nodeAs<Sprite>();
    // The path has to be set first, because the parameters go to the material that the sprite
    // holds afterwards. If it holds none, they are dropped without a log.
    sprite.setCustomMaterial(ball.materialBallPath);
    if (Material* material = sprite.getCustomMaterial()) {
        for (const auto& [name, value] : ball.params)
            material->setParamFloat(name, value);
    }
}

} // namespace nimbrel
