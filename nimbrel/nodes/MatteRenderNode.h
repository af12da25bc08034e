#pragma once

#include "engine/scene/Node.h"

namespace engine {
class RenderTexture;
class Texture;
} // namespace engine

/// One of the two layers of a MatteNode. Its children show only through the texture that the matte asks it for.
class MatteRenderNode : public engine::Node {
public:
    static MatteRenderNode* create() { return engine::create<MatteRenderNode>(); }

    /// Renders the children now; null when the content size holds no pixel.
    engine::Texture* renderTexture();

    void visit(engine::Renderer&, const engine::Mat4&, uint32_t) override {}

private:
    engine::RefPtr<engine::RenderTexture> _target;
    engine::Size _renderSize;
};
