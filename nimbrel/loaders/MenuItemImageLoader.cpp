#include "nimbrel/loaders/MenuItemImageLoader.h"

#include "engine/ui/MenuItemImage.h"

using namespace engine;

namespace nimbrel {

Node* MenuItemImageLoader::createNode(Node*, KIVReader&) {
    return MenuItemImage::create();
}

void MenuItemImageLoader::onHandlePropTypeBlock(const Property& property, const std::optional<BlockData>& block) {
    if (property.name != "block")
        NodeLoader::onHandlePropTypeBlock(property, block);
    else if (block)
        property.nodeAs<MenuItemImage>().setCallback(block->handler);
}

void MenuItemImageLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    if (property.name == "isEnabled")
        property.nodeAs<MenuItemImage>().setEnabled(value);
    else
        NodeLoader::onHandlePropTypeCheck(property, value);
}

void MenuItemImageLoader::onHandlePropTypeSpriteFrame(const Property& property, SpriteFrame* frame) {
    const auto set = property.name == "normalSpriteFrame"     ? &MenuItemImage::setNormalSpriteFrame
                     : property.name == "selectedSpriteFrame" ? &MenuItemImage::setSelectedSpriteFrame
                     : property.name == "disabledSpriteFrame" ? &MenuItemImage::setDisabledSpriteFrame
                                                              : nullptr;
    if (!set)
        NodeLoader::onHandlePropTypeSpriteFrame(property, frame);
    else if (frame)
        (property.nodeAs<MenuItemImage>().*set)(frame);
}

} // namespace nimbrel
