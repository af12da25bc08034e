/*
 * Computes texture coordinates, places and colours for quads, whose corners go in the order top
 * left, bottom left, top right, bottom right.
 */
#include "engine/render/Vertex.h"

namespace engine {
namespace {

void setPlace(Vertex& vertex, Vec2 place) {
    vertex.x = place.x;
    vertex.y = place.y;
}

void setTexCoords(Vertex& vertex, Vec2 coords) {
    vertex.u = coords.x;
    vertex.v = coords.y;
}

} // namespace

// Walks along two edges from the bottom left, so it also holds for turned pictures. With the
// default corners, at(0.25, 0.5) is (0, 1) + (0.25, 0) + (0, -0.5) = (0.25, 0.5).
Vec2 TexCorners::at(float across, float up) const {
    return bottomLeft + (bottomRight - bottomLeft) * across + (topLeft - bottomLeft) * up;
}

TexCorners TexCorners::part(const Rect& fractions) const {
    return {at(fractions.minX(), fractions.maxY()), at(fractions.minX(), fractions.minY()),
            at(fractions.maxX(), fractions.maxY()), at(fractions.maxX(), fractions.minY())};
}

// Swaps which corner reads which coordinates, so the places of the vertices stay as they are.
TexCorners TexCorners::flipped(bool inX, bool inY) const {
    const TexCorners mirrored = inX ? TexCorners{topRight, bottomRight, topLeft, bottomLeft} : *this;
    return inY ? TexCorners{mirrored.bottomLeft, mirrored.topLeft, mirrored.bottomRight, mirrored.topRight} : mirrored;
}

void Quad::setRect(const Rect& rect) {
    topLeft.x = bottomLeft.x = rect.minX();
    topRight.x = bottomRight.x = rect.maxX();
    bottomLeft.y = bottomRight.y = rect.minY();
    topLeft.y = topRight.y = rect.maxY();
}

void Quad::setCorners(Vec2 newTopLeft, Vec2 newBottomLeft, Vec2 newTopRight, Vec2 newBottomRight) {
    setPlace(topLeft, newTopLeft);
    setPlace(bottomLeft, newBottomLeft);
    setPlace(topRight, newTopRight);
    setPlace(bottomRight, newBottomRight);
}

void Quad::setTexCorners(const TexCorners& corners) {
    setTexCoords(topLeft, corners.topLeft);
    setTexCoords(bottomLeft, corners.bottomLeft);
    setTexCoords(topRight, corners.topRight);
    setTexCoords(bottomRight, corners.bottomRight);
}

// The division rounds down: a channel of 200 at opacity 128 becomes 25600 / 255 = 100. The opacity
// goes into alpha in both cases.
Color4B vertexColor(Color3B tint, uint8_t opacity, bool premultiply) {
    const auto channel = [&](int value) { return uint8_t(premultiply ? value * opacity / 255 : value); };
    return {channel(tint.r), channel(tint.g), channel(tint.b), opacity};
}

} // namespace engine
