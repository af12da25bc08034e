#pragma once

#include "engine/base/Color.h"
#include "engine/base/Geometry.h"

#include <cstdint>
#include <span>

namespace engine {

/// The one vertex form of everything that is drawn.
struct Vertex {
    float x = 0;
    float y = 0;
    float z = 0;
    Color4B color;
    float u = 0;
    float v = 0;
};
static_assert(sizeof(Vertex) == 24);

/// The texture coordinates at the four corners of a picture.
struct TexCorners {
    Vec2 topLeft{0, 0};
    Vec2 bottomLeft{0, 1};
    Vec2 topRight{1, 0};
    Vec2 bottomRight{1, 1};

    /// The coordinates inside the picture: (0, 0) is its bottom left, (1, 1) its top right.
    Vec2 at(float across, float up) const;
    /// The corners of a part of the picture, given in the fractions of at().
    TexCorners part(const Rect& fractions) const;
    TexCorners flipped(bool inX, bool inY) const;
};

/// Drawn as the triangles 0, 1, 2 and 3, 2, 1.
struct Quad {
    Vertex topLeft;
    Vertex bottomLeft;
    Vertex topRight;
    Vertex bottomRight;

    void setRect(const Rect& rect);
    void setCorners(Vec2 newTopLeft, Vec2 newBottomLeft, Vec2 newTopRight, Vec2 newBottomRight);
    void setTexCorners(const TexCorners& corners);
    void setColor(Color4B color) { topLeft.color = bottomLeft.color = topRight.color = bottomRight.color = color; }
};

/// Three indices a triangle.
struct Triangles {
    std::span<const Vertex> vertices;
    std::span<const uint16_t> indices;
};

/// The vertex colour of a node's tint and opacity.
Color4B vertexColor(Color3B tint, uint8_t opacity, bool premultiply);

} // namespace engine
