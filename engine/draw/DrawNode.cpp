/*
 * Turns each line into a coloured quad as it is added, so later changes of width leave it alone,
 * and hands all quads to the renderer at each draw.
 */
#include "engine/draw/DrawNode.h"

#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

namespace engine {

void DrawNode::drawLine(Vec2 from, Vec2 to, const Color4F& color) {
    // Half the width, at right angles to the line: from (0, 0) to (10, 0) with width 2 it is (0,
    // 1).
    const Vec2 side = Vec2(from.y - to.y, to.x - from.x).normalized() * (_lineWidth / 2);
    Quad& line = _lines.emplace_back();
    line.setCorners(from + side, from - side, to + side, to - side);
    line.setColor(toBytes(color));
}

void DrawNode::drawPoly(std::span<const Vec2> points, bool closed, const Color4F& color) {
    for (size_t i = 1; i < points.size(); ++i)
        drawLine(points[i - 1], points[i], color);
    // Closing two points would draw the same line twice.
    if (closed && points.size() > 2)
        drawLine(points.back(), points.front(), color);
}

void DrawNode::draw(Renderer& renderer, const Mat4& transform, uint32_t) {
    renderer.addQuads({Texture::white(), getProgramState(), BlendFunc::kPlain, getGlobalZOrder()}, _lines, transform);
}

} // namespace engine
