#pragma once

#include "nimbrel/loaders/SpriteLoader.h"

namespace nimbrel {

/// Loads tiled polygon sprites: sprites with a triangle file.
class TiledPolygonSpriteLoader : public SpriteLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypePbVertsFile(const Property& property, const std::string& file) override;
};

} // namespace nimbrel
