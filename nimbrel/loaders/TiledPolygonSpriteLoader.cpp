/*
 * Creates tiled polygon sprites and gives them their "pbVertsFile". Frame, flip and material are
 * handled by SpriteLoader, which also gets the vertex file properties of other names.
 */
#include "nimbrel/loaders/TiledPolygonSpriteLoader.h"

#include "nimbrel/nodes/TiledPolygonSprite.h"

namespace nimbrel {

engine::Node* TiledPolygonSpriteLoader::createNode(engine::Node*, KIVReader&) {
    return TiledPolygonSprite::create();
}

void TiledPolygonSpriteLoader::onHandlePropTypePbVertsFile(const Property& property, const std::string& file) {
    if (property.name == "pbVertsFile")
        property.nodeAs<TiledPolygonSprite>().setPbvertsFile(file);
    else
        SpriteLoader::onHandlePropTypePbVertsFile(property, file);
}

} // namespace nimbrel
