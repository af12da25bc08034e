#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// Loads the items of a menu and binds their callbacks.
class MenuItemImageLoader : public NodeLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeBlock(const Property& property, const std::optional<BlockData>& block) override;
    void onHandlePropTypeCheck(const Property& property, bool value) override;
    void onHandlePropTypeSpriteFrame(const Property& property, engine::SpriteFrame* frame) override;
};

} // namespace nimbrel
