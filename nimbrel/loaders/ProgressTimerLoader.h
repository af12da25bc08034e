/*
 * Sets up a progress timer from a scene file: createNode makes it, and the handlers apply the
 * properties they know by name and leave the rest to NodeLoader.
 */
#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// Loads progress bars and sweeps.
class ProgressTimerLoader : public NodeLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeIntegerLabeled(const Property& property, int value) override;
    void onHandlePropTypePoint(const Property& property, engine::Vec2 value) override;
    void onHandlePropTypeFloat(const Property& property, float value) override;
    void onHandlePropTypeSpriteFrame(const Property& property, engine::SpriteFrame* frame) override;
};

} // namespace nimbrel
