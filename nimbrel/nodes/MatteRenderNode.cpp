/*
 * Draws the children into a texture of the node's own size, which is kept between calls and
 * replaced when the size changes.
 */
#include "nimbrel/nodes/MatteRenderNode.h"

#include "engine/draw/RenderTexture.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

/// 0 for a length that no texture can have.
int pixelsOf(float length) {
    // Drops the sign and the fraction: -50.7 gives 50.
    return std::abs(length) <= Image::kMaxSide ? int(std::abs(length)) : 0;
}

} // namespace

Texture* MatteRenderNode::renderTexture() {
    if (_renderSize != getContentSize()) {
        _renderSize = getContentSize();
        _target = engine::create<RenderTexture>(pixelsOf(_renderSize.width), pixelsOf(_renderSize.height));
    }
    if (!_target)
        return nullptr;

    Renderer& renderer = Director::getInstance()->getRenderer();
    _target->beginWithClear(renderer, {0, 0, 0, 0});
    // Calls the base visit, as this class's own does nothing, and starts from an identity
    // transform so that the matte's place on screen has no effect.
    Node::visit(renderer, Mat4(), kTransformChanged);
    _target->end(renderer);
    return _target->getTexture();
}
