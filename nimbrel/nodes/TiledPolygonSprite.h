#pragma once

#include "engine/draw/Sprite.h"

#include <string>
#include <vector>

namespace engine {
class Mesh;
}

/// Fills the shape of a triangle file with its frame, repeated as an opaque tile from the shape's left and top edges.
class TiledPolygonSprite : public engine::Sprite {
public:
    using Sprite::setSpriteFrame;

    static TiledPolygonSprite* create() { return engine::create<TiledPolygonSprite>(); }

    /// A missing file leaves nothing to draw; one that does not parse keeps the shape there was.
    void setPbvertsFile(const std::string& path);
    /// Only a frame of another texture changes the tile.
    void setSpriteFrame(engine::SpriteFrame* frame) override;

    void draw(engine::Renderer& renderer, const engine::Mat4& transform, uint32_t flags) override;

private:
    void rebuildMesh();

    std::string _pbvertsFile;
    /// Three a triangle.
    std::vector<engine::Vec2> _points;
    /// Where the tiling starts.
    engine::Vec2 _topLeft;
    engine::RefPtr<engine::SpriteFrame> _tile;
    engine::RefPtr<engine::Mesh> _mesh;
    /// Programs and materials are shared; the values for this node's tile and place are not.
    engine::RefPtr<engine::ProgramState> _ownState;
};
