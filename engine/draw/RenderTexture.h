#pragma once

#include "engine/render/Texture.h"

namespace engine {

class Renderer;

/// A texture to draw into: visit nodes between begin and end, also from inside another node's draw. Unlike in textures
/// of files, v = 0 is its bottom.
class RenderTexture : public Ref {
public:
    /// Fails for a side below 1 or above Image::MaxSide.
    bool init(int width, int height);

    void begin(Renderer& renderer);
    void beginWithClear(Renderer& renderer, const Color4F& color);
    void end(Renderer& renderer);

    Texture* getTexture() const { return _texture; }

private:
    RefPtr<Texture> _texture;
};

} // namespace engine
