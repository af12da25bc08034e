/*
 * Also serves as the base for loaders of special sprites: they override createNode, add a handler
 * of their own, and rely on these for the properties of a plain sprite.
 */
#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// Loads sprites, with their custom materials.
class SpriteLoader : public NodeLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeSpriteFrame(const Property& property, engine::SpriteFrame* frame) override;
    void onHandlePropTypeFlip(const Property& property, Flip value) override;
    void onHandlePropTypeCheck(const Property& property, bool value) override;
    void onHandlePropTypeMaterialBall(const Property& property, const MaterialBall& ball) override;
};

} // namespace nimbrel
