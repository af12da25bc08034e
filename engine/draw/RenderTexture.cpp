/*
 * Sends the renderer's output into a texture of its own; init must have succeeded before either
 * begin, and end closes what a begin opened.
 */
#include "engine/draw/RenderTexture.h"

#include "engine/render/Renderer.h"

namespace engine {

bool RenderTexture::init(int width, int height) {
    _texture = create<Texture>(width, height);
    return _texture != nullptr;
}

void RenderTexture::begin(Renderer& renderer) {
    renderer.beginOffscreen(*_texture, std::nullopt);
}

void RenderTexture::beginWithClear(Renderer& renderer, const Color4F& color) {
    renderer.beginOffscreen(*_texture, color);
}

void RenderTexture::end(Renderer& renderer) {
    renderer.endOffscreen();
}

} // namespace engine
