/*
 * Fills a layer with a single quad as large as its content size, textured with plain white so that
 * only the corner colours show. Each draw takes the displayed colour and opacity afresh, so
 * nothing has to be refreshed when they change. A subclass changes the shading by overriding
 * paint.
 */
#include "engine/draw/LayerColor.h"

#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

namespace engine {

bool LayerColor::init() {
    return init(Color4B());
}

bool LayerColor::init(Color4B color) {
    setColor(color.rgb());
    setOpacity(color.a);
    return Layer::init();
}

bool LayerColor::init(Color4B color, float width, float height) {
    if (!init(color))
        return false;
    setContentSize({width, height});
    return true;
}

void LayerColor::paint(Quad& quad, bool premultiply) const {
    quad.setColor(vertexColor(getDisplayedColor(), getDisplayedOpacity(), premultiply));
}

void LayerColor::draw(Renderer& renderer, const Mat4& transform, uint32_t) {
    Quad quad;
    quad.setRect({{}, getContentSize()});
    // Where blending does not apply the opacity to the colour, the layer does.
    paint(quad, _blendFunc.src == blend::kOne);
    renderer.addQuad({Texture::white(), getProgramState(), _blendFunc, getGlobalZOrder()}, quad, transform);
}

} // namespace engine
