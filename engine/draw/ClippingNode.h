#pragma once

#include "engine/scene/Node.h"

namespace engine {

/// Shows its children only where its stencil node draws, transparent pixels included.
class ClippingNode : public Node {
public:
    static ClippingNode* create() { return engine::create<ClippingNode>(); }
    static ClippingNode* create(Node* stencil) { return engine::create<ClippingNode>(stencil); }

    bool init() override { return init(nullptr); }
    bool init(Node* stencil);

    /// The stencil lies in this node's space, but is not its child.
    void setStencil(Node* stencil);
    Node* getStencil() const { return _stencil; }
    /// Inverted, the children show only outside.
    void setInverted(bool inverted) { _inverted = inverted; }
    bool isInverted() const { return _inverted; }

    void onEnter() override;
    void onExit() override;
    void visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

protected:
    virtual void drawMask(Renderer& renderer, const Mat4& transform, uint32_t flags);

private:
    RefPtr<Node> _stencil;
    bool _inverted = false;
};

} // namespace engine
