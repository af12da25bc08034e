/*
 * Sets the callback and the enabled state of menu items. The casts name MenuItemImage, so loaders
 * derived from this one must create nodes of that class.
 */
#include "nimbrel/loaders/MenuItemLoader.h"

#include "engine/ui/MenuItemImage.h"

using namespace engine;

namespace nimbrel {

// An empty block is accepted without touching the callback, and is not passed to NodeLoader.
void MenuItemLoader::onHandlePropTypeBlock(const Property& property, const std::optional<BlockData>& block) {
    if (property.name != "block")
        NodeLoader::onHandlePropTypeBlock(property, block);
    else if (block)
        property.nodeAs<MenuItemImage>().setCallback(block->handler);
}

void MenuItemLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    if (property.name == "isEnabled")
        property.nodeAs<MenuItemImage>().setEnabled(value);
    else
        NodeLoader::onHandlePropTypeCheck(property, value);
}

} // namespace nimbrel
