/*
 * Creates MenuItemImage nodes and gives them a sprite frame for the normal, selected and disabled
 * state.
 */
#include "nimbrel/loaders/MenuItemImageLoader.h"

#include "engine/ui/MenuItemImage.h"

using namespace engine;

namespace nimbrel {

Node* MenuItemImageLoader::createNode(Node*, KIVReader&) {
    return MenuItemImage::create();
}

void MenuItemImageLoader::onHandlePropTypeSpriteFrame(const Property& property, SpriteFrame* frame) {
    const auto set = property.name == "normalSpriteFrame"     ? &MenuItemImage::setNormalSpriteFrame
                     : property.name == "selectedSpriteFrame" ? &MenuItemImage::setSelectedSpriteFrame
                     : property.name == "disabledSpriteFrame" ? &MenuItemImage::setDisabledSpriteFrame
                                                              : nullptr;
    // A null frame under a known name is skipped, so the item keeps what it has for that state;
    // under an unknown name even null goes on to MenuItemLoader.
    if (!set)
        MenuItemLoader::onHandlePropTypeSpriteFrame(property, frame);
    else if (frame)
        (property.nodeAs<MenuItemImage>().*set)(frame);
}

} // namespace nimbrel
