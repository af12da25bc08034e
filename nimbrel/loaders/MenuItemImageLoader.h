#pragma once

#include "nimbrel/loaders/MenuItemLoader.h"

namespace nimbrel {

/// Loads menu items with a picture for each state.
class MenuItemImageLoader : public MenuItemLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeSpriteFrame(const Property& property, engine::SpriteFrame* frame) override;
};

} // namespace nimbrel
