/*
 * Draws the children through a mask made by the stencil. As the stencil is not a child, this node
 * passes on entering, leaving and visiting itself.
 */
#include "engine/draw/ClippingNode.h"

#include "engine/render/Renderer.h"
#include "engine/scene/ModelViewScope.h"

namespace engine {

bool ClippingNode::init(Node* stencil) {
    setStencil(stencil);
    return Node::init();
}

void ClippingNode::setStencil(Node* stencil) {
    // Keeps the old stencil alive for its onExit after the assignment has let go of it.
    const RefPtr<Node> old = _stencil;
    _stencil = stencil;
    // Outside a running scene the stencil has not been entered; onEnter will do that. Setting the
    // same stencil again must not enter it twice.
    if (!isRunning() || old == stencil)
        return;
    if (old)
        old->onExit();
    if (stencil)
        stencil->onEnter();
}

void ClippingNode::onEnter() {
    if (_stencil)
        _stencil->onEnter();
    Node::onEnter();
}

void ClippingNode::onExit() {
    if (_stencil)
        _stencil->onExit();
    Node::onExit();
}

void ClippingNode::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!isVisible())
        return;
    const uint32_t flags = updateModelView(parentTransform, parentFlags);
    const ModelViewScope scope(getModelViewTransform());
    // What is drawn up to endMask forms the mask, so the content has to come after it and before
    // popClip.
    renderer.beginMask(_inverted, getGlobalZOrder());
    drawMask(renderer, getModelViewTransform(), flags);
    renderer.endMask();
    visitContent(renderer, flags);
    renderer.popClip();
}

void ClippingNode::drawMask(Renderer& renderer, const Mat4& transform, uint32_t flags) {
    // Not being a child, the stencil is not told when it comes to lie under another transform.
    if (_stencil)
        _stencil->visit(renderer, transform, flags | kTransformChanged);
}

} // namespace engine
