#pragma once

#include "engine/render/Vertex.h"
#include "engine/scene/Node.h"

#include <span>
#include <vector>

namespace engine {

/// Lines that stay until they are cleared.
class DrawNode : public Node {
public:
    static DrawNode* create() { return engine::create<DrawNode>(); }

    /// For the lines drawn from now on.
    void setLineWidth(float points) { _lineWidth = points; }
    float getLineWidth() const { return _lineWidth; }

    void drawLine(Vec2 from, Vec2 to, const Color4F& color);
    void drawPoly(std::span<const Vec2> points, bool closed, const Color4F& color);
    void clear() { _lines.clear(); }

    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

private:
    float _lineWidth = 2;
    std::vector<Quad> _lines;
};

} // namespace engine
