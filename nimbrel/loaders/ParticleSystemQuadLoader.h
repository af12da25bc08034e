#pragma once

#include "nimbrel/reader/NodeLoader.h"

#include <set>

namespace nimbrel {

/// Loads the engine's particle systems, and has the properties of every kind of plist emitter. One without a texture
/// ends the read.
class ParticleSystemQuadLoader : public NodeLoader {
protected:
    /// Shows the frame, and remembers to look for it in these sheets when they are replaced.
    static void useFrame(const Property& property, engine::SpriteFrame& frame, const std::set<std::string>& sheets);

    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeIntegerLabeled(const Property& property, int value) override;
    void onHandlePropTypePoint(const Property& property, engine::Vec2 value) override;
    void onHandlePropTypeFloatVar(const Property& property, engine::Vec2 value) override;
    void onHandlePropTypeFloat(const Property& property, float value) override;
    void onHandlePropTypeInteger(const Property& property, int value) override;
    void onHandlePropTypeColor4FVar(const Property& property, const Color4FVar& value) override;
    void onHandlePropTypeCheck(const Property& property, bool value) override;
    void onHandlePropTypeTexture(const Property& property, engine::Texture* texture) override;
    void onHandlePropTypeSpriteFrame(const Property& property, engine::SpriteFrame* frame) override;
};

} // namespace nimbrel
